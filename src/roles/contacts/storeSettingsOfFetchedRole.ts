import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, type RoleFetchResult } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/**
 * Fetches the newest settings of `role` from the server. For a copy of a public role, these are the
 * settings of the public role. Resolves to undefined if the app does not update the settings of
 * `role` from the server, for example because the user has created the role in `basic` mode. Never
 * rejects.
 */
export async function fetchRoleToCopySettingsFrom(
  role: Contact,
): Promise<RoleFetchResult | undefined> {
  const botId = resolveBotDetailId(role);
  return botId ? fetchBotDetail(botId, WITHOUT_ERROR_TOASTS) : undefined;
}

/**
 * Updates the settings of a role on this device from `bot`, the newest record on the server, and
 * returns the updated role. Call this after the server has refused an AI job because the settings
 * were outdated. Returns undefined if `bot` contains no settings, for example after a failed
 * request.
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
