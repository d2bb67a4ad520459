import type { Contact } from '@/model';
import type { BotRecord } from '@/roles';

/*
 * The user's list can contain a published role in three forms:
 * - a copy of the published role
 * - the published role itself, if the user is its creator
 * - a copy of the template from which the published role was made
 *
 * The functions in this file search for the role by different ids, because not all ids are known
 * when the role's page opens.
 */

type ContactList = readonly Contact[];

/**
 * Returns the user's copy of a template. If the user has several copies, returns `undefined`,
 * because the right copy is unknown.
 */
function findSingleContactByTemplateId(
  contacts: ContactList,
  templateId?: string | null,
): Contact | undefined {
  const source = templateId?.trim();
  const copies = source ? contacts.filter((contact) => contact.templateId === source) : [];
  return copies.length === 1 ? copies[0] : undefined;
}

const findContactByBot = (contacts: ContactList, { id, clientBotId }: BotRecord) =>
  contacts.find(
    (contact) =>
      (id && (contact.templateId === id || contact.serverId === id)) || contact.id === clientBotId,
  );

/** Finds a role in the user's list by the ids in the route of the role's page. */
export const findContactByBotOrTemplateId = (
  contacts: ContactList,
  { botId, templateId }: { botId?: string; templateId?: string },
): Contact | undefined =>
  botId
    ? findContactByBot(contacts, { id: botId })
    : findSingleContactByTemplateId(contacts, templateId);

/**
 * Finds a published role among the user's contacts if the user is its creator. Other users only
 * have copies of the role, which have another `serverId` and are not found.
 */
export const findContactByBotId = (contacts: ContactList, botId?: string): Contact | undefined =>
  botId ? contacts.find(({ serverId }) => serverId === botId) : undefined;

/** Finds the role whose chat opens when the user presses the chat button on the page. */
export function findContactToChatWith(
  contacts: ContactList,
  route: { botId?: string; templateId?: string },
  bot?: BotRecord,
): Contact | undefined {
  const match = findContactByBotOrTemplateId(contacts, route);
  if (match || !bot) return match;
  return (
    findContactByBot(contacts, bot) ??
    findSingleContactByTemplateId(contacts, bot.templateId || route.templateId)
  );
}

/** Finds a published role, or the user's copy of that role, in the user's own list. */
export function findLinkedContact(contacts: ContactList, bot: BotRecord): Contact | undefined {
  const id = bot.id?.trim();
  if (!id) return undefined;
  return (
    findContactByBot(contacts, { ...bot, id }) ??
    findSingleContactByTemplateId(contacts, bot.templateId)
  );
}

/** Finds the user's copy of a template. Tries the ids in the given order. */
export function findContactByTemplateId(
  contacts: ContactList,
  ...templateIds: (string | undefined)[]
): Contact | undefined {
  for (const id of templateIds) {
    const contact = id && contacts.find(({ templateId }) => templateId === id);
    if (contact) return contact;
  }
  return undefined;
}
