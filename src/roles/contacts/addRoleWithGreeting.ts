import { isRejectedByServer, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact } from '@/model';
import { deleteAllChatMessages } from '@/store/sync';
import type { BotRecord } from './botRecord';
import { fetchCidByServerId } from './conversationIds';
import { createContactToServer } from './serverContacts';
import { startChatWithGreeting } from './startChatWithGreeting';

interface NewRoleOptions {
  contact: Contact;
  /** The role's first message. If missing, the chat is empty. */
  greeting?: string;
  /**
   * Converts the server's record `bot` to fields that overwrite the fields of `contact`. The server
   * may have corrected them.
   */
  getServerFields: (bot: BotRecord) => Partial<Contact>;
  /** The text of the error toast if the server does not create the role. */
  failureText: string;
}

/**
 * Creates a role on the server, and adds it to the list of chats. To retry after a failure, use the
 * same `contact.id`, so that the role is created only once.
 *
 * Never rejects: if the server does not create the role, shows an error toast and resolves to
 * undefined. Also resolves to undefined if the user has signed out.
 */
export async function addRoleWithGreeting({
  contact,
  greeting,
  getServerFields,
  failureText,
}: NewRoleOptions): Promise<Contact | undefined> {
  const { id } = contact;
  const signal = getSessionSignal();
  // Store the greeting before the role is created. In the opposite order, the greeting could be
  // lost: if the server's response does not arrive, the role appears at the next start, but without
  // a greeting.
  const chat = await startChatWithGreeting(id, greeting);
  if (signal.aborted) return undefined;

  let bot: BotRecord;
  try {
    bot = await createContactToServer(contact);
  } catch (error) {
    if (signal.aborted) return undefined;
    showErrorToast(error, failureText);
    const isRoleRefused = isRejectedByServer(error);
    if (isRoleRefused && chat.kind === 'started') await deleteAllChatMessages(id);
    return undefined;
  }
  if (signal.aborted) return undefined;

  // `cid` is the id of the role's chat on the server. If the request fails, the role is added
  // without this id.
  const cid = await fetchCidByServerId(bot.id);
  if (signal.aborted) return undefined;

  // If the response to an earlier attempt was lost, the app may have loaded the role since, and the
  // user may have chatted with the role. So keep the loaded record.
  const loadedRole = getContacts().find((role) => role.id === id);
  const chatFields: Partial<Contact> =
    chat.kind === 'started' ? chat.preview : (loadedRole ?? { lastMessageTime: getServerTime() });
  const addedRole: Contact = { ...contact, ...chatFields, ...getServerFields(bot) };
  addedRole.id = id;
  addedRole.serverId = bot.id;
  if (cid) addedRole.cid = cid;
  setContacts((contacts) => [addedRole, ...contacts.filter((role) => role.id !== id)]);
  return addedRole;
}
