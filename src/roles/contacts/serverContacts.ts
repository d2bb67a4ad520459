import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { sendInOrder } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact } from '@/model';
import {
  createContact,
  deleteContact,
  getBot,
  getRemoteContacts,
  updateContact,
  type BotPage,
} from './botApi';
import { isBotNotFoundError } from './botErrors';
import type { BotRecord } from './botRecord';
import { convertBotDetailToClient, convertContactToClient } from './convertToClient';
import { convertContactToServer, type ContactChanges } from './convertToServer';
import { getContactDefaultValues } from './defaults';
import { createEmptyTexts, type ClearableText } from './clearedTexts';
import { omitFields } from './pickFields';

const PAGE_SIZE = 100;

interface ContactDeleteResult {
  success: boolean;
  hasDeletedOnServer?: boolean;
  /** Why the request has failed, for a message to the user. */
  error?: unknown;
}

export interface ContactUpdateResult extends ContactDeleteResult {
  serverContact?: BotRecord;
  /** The server's response, converted to a role. */
  patch?: Contact;
}

export type BotDetailResult =
  | { ok: true; contact: Contact }
  /** `notFound`: the bot was deleted. */
  | { ok: false; notFound?: boolean };

function createFailedResult(error: unknown): ContactDeleteResult {
  const failure: ContactDeleteResult = { success: false, error };
  if (isRejectedByServer(error, [410])) failure.hasDeletedOnServer = true;
  return failure;
}

/** Creates a bot on the server and returns its record. Rejects if that fails. */
export async function createContactToServer(contact: ContactChanges): Promise<BotRecord> {
  const body = convertContactToServer({ ...getContactDefaultValues(), ...contact });
  const bot = await createContact(body);
  if (!bot?.id) throw new Error('The server made no bot');
  return bot;
}

/**
 * Updates a role on the server. Never rejects. Updates of the same role are sent one after another.
 * If no field that the server stores has changed, succeeds without a request.
 */
export async function updateContactToServer({
  serverId,
  updateInfo,
  emptied = [],
}: {
  serverId?: string;
  updateInfo: ContactChanges;
  /**
   * Texts to clear on the server. They need a separate list, because empty texts in `updateInfo`
   * are not sent.
   */
  emptied?: readonly ClearableText[];
}): Promise<ContactUpdateResult> {
  // Leave out these ids, because they cannot change after the bot has been created.
  const { clientBotId, templateId, ...filledFields } = convertContactToServer(updateInfo);
  const changes = { ...filledFields, ...createEmptyTexts(emptied) };
  if (!serverId || Object.keys(changes).length === 0) return { success: true };
  try {
    const bot = await sendInOrder(`role:${serverId}`, () => updateContact(serverId, changes));
    if (!bot?.id) return { success: false };
    return { success: true, serverContact: bot, patch: convertContactToClient(bot) };
  } catch (error) {
    return createFailedResult(error);
  }
}

/**
 * Deletes a role on the server. Never rejects. Succeeds without a request if the role does not
 * exist there.
 */
export async function deleteContactToServer({
  serverId,
}: {
  serverId?: string;
}): Promise<ContactDeleteResult> {
  if (!serverId) return { success: true };
  try {
    const response = await deleteContact(serverId);
    return { success: response?.success === true };
  } catch (error) {
    return createFailedResult(error);
  }
}

/** Fetches the current state of a bot. Never rejects. */
export async function fetchBotDetail(
  botId: string,
  options?: ApiRequestOptions,
): Promise<BotDetailResult> {
  try {
    const bot = await getBot(botId, options);
    if (!bot?.id) return { ok: false, notFound: true };
    return { ok: true, contact: convertBotDetailToClient(bot) };
  } catch (error) {
    return isBotNotFoundError(error) ? { ok: false, notFound: true } : { ok: false };
  }
}

/**
 * Converts a bot from the server's list. If another device has deleted all backgrounds, the role
 * gets an empty list, so that a merge removes the local ones.
 */
function convertListedBot(bot: BotRecord): Contact {
  const contact = convertContactToClient(bot);
  if (bot.backgroundImages) contact.backgrounds ??= [];
  return contact;
}

const mapContactsById = (contacts: Contact[]) =>
  new Map(contacts.map((contact) => [contact.id, contact]));

/**
 * Removes fields from the fetched roles if their values have changed on the device during the
 * request. The device's values are newer.
 */
function omitChangedFields(remote: Contact[], before: Contact[], now: Contact[]): Contact[] {
  const [contactsBefore, contactsNow] = [mapContactsById(before), mapContactsById(now)];
  return remote.map((role) => {
    const [contactBefore, contactNow] = [contactsBefore.get(role.id), contactsNow.get(role.id)];
    if (!contactBefore || !contactNow || contactBefore === contactNow) return role;
    return omitFields(
      role,
      (_, name) => contactBefore[name as keyof Contact] !== contactNow[name as keyof Contact],
    );
  });
}

/**
 * Fetches all of the user's roles, page by page. Leaves out fields that have changed on the device
 * during the request. Rejects if a page fails.
 */
export async function getAllRemoteContacts(
  withDeleted = false,
  options?: ApiRequestOptions,
): Promise<Contact[]> {
  const before = getContacts();
  const contacts: Contact[] = [];
  let page: BotPage | undefined;
  do {
    const loadMoreKey: string = page?.loadMoreKey ?? '';
    page = await getRemoteContacts({ limit: PAGE_SIZE, loadMoreKey, withDeleted }, options);
    contacts.push(...page.bots.map(convertListedBot));
  } while (page.hasMore && page.loadMoreKey);
  return omitChangedFields(contacts, before, getContacts());
}
