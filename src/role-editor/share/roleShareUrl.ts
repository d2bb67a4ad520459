import { apiClient } from '@/core/api';
import { settings } from '@/platform/settings';

const getRoleShareHost = (): string =>
  (apiClient.getEnv() === 'beta' ? settings.siteUrlBeta : settings.siteUrl).replace(/\/+$/, '');

const HEX_ID_PATTERN = /^(?:[0-9a-f]{2})+$/i;

/** Converts a bot's hexadecimal id to URL-safe Base64, for links. */
export function encodeRoleShareBotId(botId: string): string {
  const hexId = botId.trim();
  if (!HEX_ID_PATTERN.test(hexId)) throw new Error('Invalid hex botId for role share');
  const bytes = hexId.match(/../g)!.map((hexByte) => String.fromCharCode(parseInt(hexByte, 16)));
  return btoa(bytes.join('')).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '');
}

export const buildRoleShareUrl = (botId: string): string =>
  `${getRoleShareHost()}/role/?botId=${encodeRoleShareBotId(botId)}`;
