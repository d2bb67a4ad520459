import { apiClient } from '@/core/api';
import { settings } from '@/platform/settings';

const getRoleShareHost = (): string =>
  (apiClient.getEnv() === 'beta' ? settings.siteUrlBeta : settings.siteUrl).replace(/\/+$/, '');

const HEX_BYTES = /^(?:[0-9a-f]{2})+$/i;

/** Encodes a bot's hexadecimal id for a link: its bytes in URL-safe Base64. */
export function encodeRoleShareBotId(botId: string): string {
  const digits = botId.trim();
  if (!HEX_BYTES.test(digits)) throw new Error('Invalid hex botId for role share');
  const bytes = digits.match(/../g)!.map((pair) => String.fromCharCode(parseInt(pair, 16)));
  return btoa(bytes.join('')).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '');
}

export const buildRoleShareUrl = (botId: string): string =>
  `${getRoleShareHost()}/role/?botId=${encodeRoleShareBotId(botId)}`;
