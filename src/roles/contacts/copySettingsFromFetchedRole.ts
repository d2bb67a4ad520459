import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, type BotDetailResult } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/**
 * Fetches the bot from which a role gets its settings, such as the public role that was copied.
 * Never rejects. Resolves to undefined if the role has no such source.
 */
export async function fetchRoleToCopySettingsFrom(
  role: Contact,
): Promise<BotDetailResult | undefined> {
  const botId = resolveBotDetailId(role);
  return botId ? fetchBotDetail(botId, WITHOUT_ERROR_TOASTS) : undefined;
}

/**
 * Copies the newest settings from a role's source (`bot`) to the role, because the server refuses
 * AI jobs with outdated settings. Returns undefined if `bot` contains no settings, for example
 * after a failed request.
 */
export function copySettingsFromFetchedRole(
  role: Contact,
  bot?: BotDetailResult,
): Contact | undefined {
  if (bot && !bot.ok && bot.notFound) updateRole(role.id, { sourceDeleted: true });
  if (!bot?.ok || !bot.contact.settingVersion) return undefined;
  // Read the role again, because it may have changed while the settings were fetched.
  const current = getContacts().find(({ id }) => id === role.id) ?? role;
  const updatedRole = mergeBotDetail(current, bot.contact, 'settings');
  updateRole(role.id, updatedRole);
  return updatedRole;
}
