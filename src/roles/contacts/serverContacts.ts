import { isRefused, type ApiRequestOptions } from '@/core/api';
import { inTurn } from '@/core/events';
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
import { dropOutdated } from './dropOutdated';
import { toEmptyTexts, type EmptiableText } from './emptiedTexts';

const PAGE_SIZE = 100;

interface ContactDeleteResult {
  success: boolean;
  hasDeletedOnServer?: boolean;
  /** How the request failed, for `tellOnce`. */
  error?: unknown;
}

export interface ContactUpdateResult extends ContactDeleteResult {
  serverContact?: BotRecord;
  /** The server's answer as a role. */
  patch?: Contact;
}

export type BotDetailResult =
  | { ok: true; contact: Contact }
  /** `notFound`: the bot no longer exists. */
  | { ok: false; notFound?: boolean };

const toFailure = (error: unknown): ContactDeleteResult => ({
  success: false,
  error,
  ...(isRefused(error, [410]) && { hasDeletedOnServer: true }),
});

/** The new bot. It rejects when there is none. */
export async function createContactToServer(contact: ContactChanges): Promise<BotRecord> {
  const body = convertContactToServer({ ...getContactDefaultValues(), ...contact });
  const bot = await createContact(body);
  if (!bot?.id) throw new Error('The server made no bot');
  return bot;
}

/**
 * Succeeds without a request when nothing changed that the server knows of. The changes of one role
 * arrive in the order in which they were made.
 */
export async function updateContactToServer({
  serverId,
  updateInfo,
  emptied = [],
}: {
  serverId?: string;
  updateInfo: ContactChanges;
  /** Texts to clear on the server. Without their names an empty text means: leave it as it is. */
  emptied?: readonly EmptiableText[];
}): Promise<ContactUpdateResult> {
  // Both are settled when the bot is created.
  const { clientBotId, templateId, ...filled } = convertContactToServer(updateInfo);
  const changes = { ...filled, ...toEmptyTexts(emptied) };
  if (!serverId || Object.keys(changes).length === 0) return { success: true };
  try {
    const bot = await inTurn(`role:${serverId}`, () => updateContact(serverId, changes));
    if (!bot?.id) return { success: false };
    return { success: true, serverContact: bot, patch: convertContactToClient(bot) };
  } catch (error) {
    return toFailure(error);
  }
}

/** A role that never reached the server needs no request. */
export async function deleteContactToServer({
  serverId,
}: {
  serverId?: string;
}): Promise<ContactDeleteResult> {
  if (!serverId) return { success: true };
  try {
    const answer = await deleteContact(serverId);
    return { success: answer?.success === true };
  } catch (error) {
    return toFailure(error);
  }
}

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

/** Pictures that were taken away on another device go here too, so their empty list counts. */
const convertListedBot = (bot: BotRecord): Contact => ({
  ...(bot.backgroundImages && { backgrounds: [] }),
  ...convertContactToClient(bot),
});

/**
 * All of the user's roles on the server, without what was changed here while they were read. It
 * rejects when a page cannot be read.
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
  return dropOutdated(contacts, before, getContacts());
}
