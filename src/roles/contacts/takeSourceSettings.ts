import { QUIETLY } from '@/core/api';
import { changeRole, getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail, type BotDetailResult } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/** Reads the settings that the creator of a role has made since. */
export async function fetchSourceBot(role: Contact): Promise<BotDetailResult | undefined> {
  const botId = resolveBotDetailId(role);
  return botId ? fetchBotDetail(botId, QUIETLY) : undefined;
}

/**
 * Gives a role the settings of its creator, without which no job is accepted any more. Returns the
 * role with them, or nothing when they could not be read.
 */
export function takeSourceSettings(role: Contact, bot?: BotDetailResult): Contact | undefined {
  if (bot && !bot.ok && bot.notFound) changeRole(role.id, { sourceDeleted: true });
  if (!bot?.ok || !bot.contact.settingVersion) return undefined;
  // The role's record may have changed while the job was refused.
  const current = getContacts().find(({ id }) => id === role.id) ?? role;
  const refreshed = mergeBotDetail(current, bot.contact, 'settings');
  changeRole(role.id, refreshed);
  return refreshed;
}
