import { isRejectedByServer, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { AbortedError, getSessionSignal } from '@/core/events';
import { setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { MessageRepository } from '@/store';
import { deleteAllChatMessages } from '@/store/sync';
import type { BotRecord } from './botRecord';
import { fetchCidByServerId } from './conversationIds';
import type { ContactChanges } from './convertContactToBot';
import { createContactToServer } from './serverContacts';
import { createLastMessageFields, storeGreeting } from './storeGreeting';

/**
 * Whether the chat contains more than the role's greeting. Also returns true if the database cannot
 * be read, so that the caller does not delete existing messages.
 */
async function hasMessagesAfterGreeting(chatId: string): Promise<boolean> {
  try {
    const messageCount = await MessageRepository.getCount(chatId);
    const latestMessage = await MessageRepository.getLatest(chatId);
    return messageCount > 1 || latestMessage?.role === 'user';
  } catch {
    return true;
  }
}

/**
 * Stores a new role's greeting. Replaces the greeting of an earlier attempt to create the role.
 * Returns false and changes nothing if the chat contains more messages: in that case, the role
 * already exists, and the user has chatted with it.
 *
 * Never rejects, because the role can be created even if the database fails.
 */
async function tryToStoreGreeting(
  chatId: string,
  greeting: string | undefined,
  createdAt: number,
): Promise<boolean> {
  const hasConversation = await hasMessagesAfterGreeting(chatId);
  if (hasConversation) return false;
  await deleteAllChatMessages(chatId);
  await storeGreeting(chatId, greeting, createdAt);
  return true;
}

/**
 * Stores a new role's greeting on the device, and then creates the role on the server. In the
 * opposite order, the greeting could be lost: if the server's response does not arrive, the role
 * appears at the next start, but without a greeting.
 */
async function createRoleOnServerWithGreeting(
  role: ContactChanges & { id: string },
  greeting: string | undefined,
  createdAt: number,
): Promise<BotRecord> {
  const signal = getSessionSignal();
  const isGreetingStored = await tryToStoreGreeting(role.id, greeting, createdAt);
  if (signal.aborted) throw new AbortedError();
  try {
    return await createContactToServer(role);
  } catch (error) {
    const isRoleRefused = isRejectedByServer(error) && !signal.aborted;
    // `deleteAllChatMessages` never rejects, so the caller always gets the server's error.
    if (isRoleRefused && isGreetingStored) await deleteAllChatMessages(role.id);
    throw error;
  }
}

interface NewRoleOptions {
  contact: Contact;
  /** The role's first message. If missing, the chat is empty. */
  greeting?: string;
  /**
   * Selects the fields of the server's response that overwrite the fields of `contact`, because the
   * server may have corrected them.
   */
  getServerFields: (bot: BotRecord) => Partial<Contact>;
  /** The text of the error toast if the server does not create the role. */
  failureText: string;
}

/**
 * Creates a role on the server and puts it first in the list of chats. Never rejects: if the server
 * does not create the role, shows an error toast and resolves to undefined. Also resolves to
 * undefined if the user has signed out in the meantime.
 */
export async function addRoleWithGreeting({
  contact,
  greeting,
  getServerFields,
  failureText,
}: NewRoleOptions): Promise<Contact | undefined> {
  const signal = getSessionSignal();
  const createdAt = getServerTime();
  let bot: BotRecord;
  try {
    bot = await createRoleOnServerWithGreeting(contact, greeting, createdAt);
  } catch (error) {
    if (!signal.aborted) showErrorToast(error, failureText);
    return undefined;
  }
  if (signal.aborted) return undefined;

  // `cid` is the id of the role's chat on the server. If the request fails, the role is added
  // without this id.
  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return undefined;
  const addedRole: Contact = {
    ...contact,
    ...getServerFields(bot),
    ...createLastMessageFields(greeting, createdAt),
    id: contact.id,
    serverId: bot.id,
  };
  if (cid) addedRole.cid = cid;
  // If the response to an earlier attempt was lost, the app may already have loaded the new role
  // from the server. Remove this copy, so that the list does not contain the role twice.
  setContacts((contacts) => [addedRole, ...contacts.filter(({ id }) => id !== contact.id)]);
  return addedRole;
}
