import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, type RoleFetchResult } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/**
 * Fetches the server's record with the newest settings of `role`. If `role` is a copy of a public
 * role, this is the record of the public role. Never rejects. Resolves to undefined if `role` has
 * no such record, for example because the user has created the role in the mode `basic`.
 */
export async function fetchRoleToCopySettingsFrom(
  role: Contact,
): Promise<RoleFetchResult | undefined> {
  const botId = resolveBotDetailId(role);
  return botId ? fetchBotDetail(botId, WITHOUT_ERROR_TOASTS) : undefined;
}

/**
 * Updates a role on this device with the settings in `bot`, the newest record from the server, and
 * returns the updated role. The server refuses AI jobs with outdated settings. Returns undefined if
 * `bot` contains no settings, for example after a failed request.
 */
export function storeSettingsOfFetchedRole(
  role: Contact,
  bot?: RoleFetchResult,
): Contact | undefined {
  if (bot && !bot.ok && bot.notFound) updateRole(role.id, { sourceDeleted: true });
  if (!bot?.ok || !bot.contact.settingVersion) return undefined;
  // Read the role again, because it may have changed while the settings were fetched.
  const current = getContacts().find(({ id }) => id === role.id) ?? role;
  const updatedRole = mergeBotDetail(current, bot.contact, 'settings');
  updateRole(role.id, updatedRole);
  return updatedRole;
}
