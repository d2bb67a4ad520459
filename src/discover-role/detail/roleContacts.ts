import type { Contact } from '@/model';
import type { BotRecord } from '@/roles';

/*
 * A published role can stand in the user's list in several ways: as a copy, as the role itself when
 * its creator looks at it, or as a copy of the same source. Which of them is meant depends on what
 * is already known of it.
 */

type Roles = readonly Contact[];

/** Several copies of one source do not tell which one is meant. */
function findOnlyCopy(contacts: Roles, templateId?: string | null): Contact | undefined {
  const source = templateId?.trim();
  const copies = source ? contacts.filter((contact) => contact.templateId === source) : [];
  return copies.length === 1 ? copies[0] : undefined;
}

const findByBot = (contacts: Roles, { id, clientBotId }: BotRecord) =>
  contacts.find(
    (contact) =>
      (id && (contact.templateId === id || contact.serverId === id)) || contact.id === clientBotId,
  );

/** The user's role that the address of the page speaks of. */
export const findRouteMatch = (
  contacts: Roles,
  { botId, templateId }: { botId?: string; templateId?: string },
): Contact | undefined =>
  botId ? findByBot(contacts, { id: botId }) : findOnlyCopy(contacts, templateId);

/** The published role itself, in the list of the creator who wrote it. */
export const findOwnContact = (contacts: Roles, botId?: string): Contact | undefined =>
  botId ? contacts.find(({ serverId }) => serverId === botId) : undefined;

/** The user's role that the chat button leads to. */
export function findCreatorRoleContact(
  contacts: Roles,
  route: { botId?: string; templateId?: string },
  bot?: BotRecord,
): Contact | undefined {
  const match = findRouteMatch(contacts, route);
  if (match || !bot) return match;
  return findByBot(contacts, bot) ?? findOnlyCopy(contacts, bot.templateId || route.templateId);
}

/** The user's role that was made from a published one in a list. */
export function findLinkedContact(contacts: Roles, bot: BotRecord): Contact | undefined {
  const id = bot.id?.trim();
  if (!id) return undefined;
  return findByBot(contacts, { ...bot, id }) ?? findOnlyCopy(contacts, bot.templateId);
}

/** The user's role that was made from a template. */
export function findTemplateContact(
  contacts: Roles,
  ...templateIds: (string | undefined)[]
): Contact | undefined {
  for (const id of templateIds) {
    const contact = id && contacts.find(({ templateId }) => templateId === id);
    if (contact) return contact;
  }
  return undefined;
}
