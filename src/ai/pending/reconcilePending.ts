import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { isDatabaseInitialized, MessageRepository, type MessageCursor } from '@/store';
import {
  derivePendingMessagesFromChat,
  PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT,
  shouldReconcilePendingMessages,
} from './pendingMessages';

/**
 * Returns the role with corrected lists of pending transfers and red packets (gifts of money), or
 * undefined if the lists are correct already.
 */
export const reconcileContactPendingFromMessages = (
  contact: Contact,
  messages: readonly LocalMessage[],
): Contact | undefined =>
  shouldReconcilePendingMessages(contact, messages)
    ? { ...contact, ...derivePendingMessagesFromChat(messages, contact.pendingTransferMessages) }
    : undefined;

/**
 * Whether two versions of a role's record have the same lists of pending messages. If not, the
 * lists have changed while the chat was being read, so they must not be overwritten.
 */
const hasSamePendingMessages = (a: Contact, b: Contact): boolean =>
  a.pendingTransferMessages === b.pendingTransferMessages &&
  a.pendingRedPacketMessages === b.pendingRedPacketMessages;

const RED_PACKET_TYPE = 'red_packet';

/**
 * Returns all red packets (gifts of money) of a chat, oldest first, in the same order as in the
 * role's record.
 */
async function readRedPackets(chatId: string): Promise<LocalMessage[]> {
  const found: LocalMessage[] = [];
  let cursor: MessageCursor | undefined;
  do {
    // With `actionType`, the search finds all messages of this type and ignores the search text.
    // The text must not be empty, so pass the type.
    const options = { actionType: RED_PACKET_TYPE, limit: 100, cursor };
    const page = await MessageRepository.searchMessages(chatId, RED_PACKET_TYPE, options);
    found.push(...page.messages);
    cursor = page.nextCursor;
  } while (cursor);
  return found.reverse();
}

/**
 * Reads the messages that are needed to correct a role's lists: all red packets, in the order of
 * the chat, and the user's newest messages, which are only counted. Reading the whole chat would be
 * slow.
 */
async function readMessagesForReconciliation(chatId: string): Promise<LocalMessage[]> {
  const [redPackets, { messages: lastUserMessages }] = await Promise.all([
    readRedPackets(chatId),
    MessageRepository.getMemberMessages(chatId, {
      isCurrentUser: true,
      limit: PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT + 1,
    }),
  ]);
  const redPacketIds = new Set(redPackets.map(({ id }) => id));
  return [...redPackets, ...lastUserMessages.filter(({ id }) => !redPacketIds.has(id))];
}

/**
 * Corrects the lists of pending transfers and red packets (gifts of money) in the records of the
 * given roles. If a chat cannot be read, changes nothing and rejects.
 */
async function reconcilePendingMessages(contacts: readonly Contact[]): Promise<void> {
  // Do nothing while the database is closed. Otherwise, the chats would seem to be empty, and all
  // pending messages would be removed from the roles' records.
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  const chats = await Promise.all(
    contacts.map(async (contact) => ({
      contact,
      messages: await readMessagesForReconciliation(contact.id),
    })),
  );
  if (signal.aborted) return;

  const current = getContacts();
  const reconciled = current.map((contact) => {
    const read = chats.find((chat) => chat.contact.id === contact.id);
    if (!read || !hasSamePendingMessages(read.contact, contact)) return contact;
    return reconcileContactPendingFromMessages(contact, read.messages) ?? contact;
  });
  if (reconciled.some((contact, i) => contact !== current[i])) setContacts(() => reconciled);
}

/**
 * Does the same as `reconcilePendingMessages`, but never rejects. After a failure, the next call
 * tries again.
 */
const tryReconcilePendingMessages = (contacts: readonly Contact[]): Promise<void> =>
  reconcilePendingMessages(contacts).catch((error: unknown) => {
    logger.warning('Failed to reconcile pending messages:', error);
  });

/**
 * Corrects the lists of pending transfers and red packets (gifts of money) in a role's record,
 * according to its chat. Never rejects.
 */
export const reconcileContactPendingById = (contactId: string): Promise<void> =>
  tryReconcilePendingMessages(getContacts().filter(({ id }) => id === contactId));

/**
 * Corrects the lists of pending transfers and red packets (gifts of money) in the records of all
 * roles with pending messages. Never rejects.
 */
export const reconcileAllContactsPending = (): Promise<void> =>
  tryReconcilePendingMessages(
    getContacts().filter(
      ({ pendingTransferMessages = [], pendingRedPacketMessages = [] }) =>
        pendingTransferMessages.length > 0 || pendingRedPacketMessages.length > 0,
    ),
  );

const pendingMessageReconcilers = {
  reconcileContact: reconcileContactPendingById,
  reconcileAll: reconcileAllContactsPending,
};

/**
 * Returns functions that correct the lists of pending transfers and red packets (gifts of money) of
 * one role or of all roles. The functions stay the same between renders.
 */
export const useReconcilePendingMessages = () => pendingMessageReconcilers;
