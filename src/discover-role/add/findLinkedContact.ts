import type { Contact } from '@/model';
import type { BotRecord } from '@/roles';

/** The user's own role that was made from a published one. */
export function findLinkedContact(contacts: Contact[], bot: BotRecord): Contact | undefined {
  const botId = bot.id?.trim();
  if (!botId) return undefined;
  const linked = contacts.find(
    ({ id, serverId, templateId }) =>
      templateId === botId || serverId === botId || id === bot.clientBotId,
  );
  if (linked) return linked;

  // Several copies of the same template do not tell which one is meant.
  const source = bot.templateId?.trim();
  const siblings = source ? contacts.filter(({ templateId }) => templateId === source) : [];
  return siblings.length === 1 ? siblings[0] : undefined;
}
