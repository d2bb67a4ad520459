import { QUIETLY } from '@/core/api';
import type { SessionWork } from '@/core/events';
import { changeRole, getContacts } from '@/core/state';
import type { Contact } from '@/model';
import { fetchBotDetail } from './serverContacts';
import { mergeBotDetail, resolveBotDetailId } from './sourceBot';

/**
 * Gives a role the settings that its creator has made since, without which no job is accepted any
 * more. Answers the role with them, or nothing when they cannot be read.
 */
export async function takeSourceSettings(
  role: Contact,
  work: Pick<SessionWork, 'during'>,
): Promise<Contact | undefined> {
  const botId = resolveBotDetailId(role);
  const bot = botId ? await work.during(fetchBotDetail(botId, QUIETLY)) : undefined;
  if (bot && !bot.ok && bot.notFound) changeRole(role.id, { sourceDeleted: true });
  if (!bot?.ok || !bot.contact.settingVersion) return undefined;
  // The role's record may have changed while the job was refused.
  const current = getContacts().find(({ id }) => id === role.id) ?? role;
  const refreshed = mergeBotDetail(current, bot.contact, 'settings');
  changeRole(role.id, refreshed);
  return refreshed;
}
