import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, type RoleFetchResult } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/**
 * Fetches the newest settings of `role`, or for a copied role, the settings of the original.
 * Resolves to undefined if the user has created the role in `basic` mode. Never rejects.
 */
export async function fetchRoleToCopySettingsFrom(
  role: Contact,
): Promise<RoleFetchResult | undefined> {
  const botId = resolveBotDetailId(role);
  return botId ? fetchBotDetail(botId, WITHOUT_ERROR_TOASTS) : undefined;
}

/**
 * Call this after the server has refused an AI job because the role's settings were outdated.
 * Returns undefined if `bot` contains no settings, for example after a failed request.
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
