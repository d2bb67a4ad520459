import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getContacts, updateRole } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, type BotDetailResult } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/** Fetches the current settings of the role's source. */
export async function fetchSourceBot(role: Contact): Promise<BotDetailResult | undefined> {
  const botId = resolveBotDetailId(role);
  return botId ? fetchBotDetail(botId, WITHOUT_ERROR_TOASTS) : undefined;
}

/**
 * Updates a role with the settings of its source. Without them, the server refuses AI jobs. Returns
 * the updated role, or undefined if the settings are missing.
 */
export function applySourceSettings(role: Contact, bot?: BotDetailResult): Contact | undefined {
  if (bot && !bot.ok && bot.notFound) updateRole(role.id, { sourceDeleted: true });
  if (!bot?.ok || !bot.contact.settingVersion) return undefined;
  // The role may have changed while the settings were fetched.
  const current = getContacts().find(({ id }) => id === role.id) ?? role;
  const updatedRole = mergeBotDetail(current, bot.contact, 'settings');
  updateRole(role.id, updatedRole);
  return updatedRole;
}
