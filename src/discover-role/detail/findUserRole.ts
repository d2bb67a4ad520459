import type { Contact } from '@/model';
import type { BotRecord } from '@/roles';

/*
 * A published role can be in the user's list in three forms: as a copy, as the role itself if the
 * user is its creator, or as another copy of the template from which it was made. These functions
 * find it with the ids that are known at the time.
 */

type ContactList = readonly Contact[];

/**
 * Returns the user's copy of a template. If there are several copies, it is unknown which one is
 * meant.
 */
function findOnlyCopy(contacts: ContactList, templateId?: string | null): Contact | undefined {
  const source = templateId?.trim();
  const copies = source ? contacts.filter((contact) => contact.templateId === source) : [];
  return copies.length === 1 ? copies[0] : undefined;
}

const findContactOfBot = (contacts: ContactList, { id, clientBotId }: BotRecord) =>
  contacts.find(
    (contact) =>
      (id && (contact.templateId === id || contact.serverId === id)) || contact.id === clientBotId,
  );

/** Finds the user's role with the ids in the route's parameters. */
export const findRouteMatch = (
  contacts: ContactList,
  { botId, templateId }: { botId?: string; templateId?: string },
): Contact | undefined =>
  botId ? findContactOfBot(contacts, { id: botId }) : findOnlyCopy(contacts, templateId);

/** Finds the published role itself in its creator's own list. */
export const findOwnContact = (contacts: ContactList, botId?: string): Contact | undefined =>
  botId ? contacts.find(({ serverId }) => serverId === botId) : undefined;

/** Finds the role whose chat the page's button opens. */
export function findCreatorRoleContact(
  contacts: ContactList,
  route: { botId?: string; templateId?: string },
  bot?: BotRecord,
): Contact | undefined {
  const match = findRouteMatch(contacts, route);
  if (match || !bot) return match;
  return (
    findContactOfBot(contacts, bot) ?? findOnlyCopy(contacts, bot.templateId || route.templateId)
  );
}

/** Finds the user's copy of a role in a list of published roles. */
export function findLinkedContact(contacts: ContactList, bot: BotRecord): Contact | undefined {
  const id = bot.id?.trim();
  if (!id) return undefined;
  return findContactOfBot(contacts, { ...bot, id }) ?? findOnlyCopy(contacts, bot.templateId);
}

/** Finds the user's copy of a template. The first id with a copy counts. */
export function findTemplateContact(
  contacts: ContactList,
  ...templateIds: (string | undefined)[]
): Contact | undefined {
  for (const id of templateIds) {
    const contact = id && contacts.find(({ templateId }) => templateId === id);
    if (contact) return contact;
  }
  return undefined;
}
