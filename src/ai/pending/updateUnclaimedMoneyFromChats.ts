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

/*
 * A role's record lists the role's pending messages: transfers that the user has neither accepted
 * nor refused, and unopened red packets (gifts of money). The lists can be wrong, for example after
 * the user has opened a red packet on another device. So the app corrects them from time to time,
 * according to the messages in the chat.
 */

/**
 * Corrects the role's lists of unclaimed transfers and red packets (gifts of money), according to
 * the messages of the chat. Returns undefined if the lists are correct already.
 */
export const reconcileContactPendingFromMessages = (
  contact: Contact,
  messages: readonly LocalMessage[],
): Contact | undefined =>
  shouldReconcilePendingMessages(contact, messages)
    ? { ...contact, ...derivePendingMessagesFromChat(messages, contact.pendingTransferMessages) }
    : undefined;

/**
 * Returns all red packets of a chat, oldest first. The list in the role's record has the same
 * order, so that the two lists can be compared item by item.
 */
async function readRedPacketMessages(chatId: string): Promise<LocalMessage[]> {
  const found: LocalMessage[] = [];
  let cursor: MessageCursor | undefined;
  do {
    const options = { actionType: 'red_packet', limit: 100, cursor };
    const page = await MessageRepository.searchMessages(chatId, 'red_packet', options);
    found.push(...page.messages);
    cursor = page.nextCursor;
  } while (cursor);
  return found.reverse();
}

/**
 * Reads the messages that determine which transfers and red packets are pending: all red packets,
 * and the user's newest messages. A transfer no longer counts as pending after the user has sent
 * many messages.
 */
async function readTransferAndRedPacketMessages(chatId: string): Promise<LocalMessage[]> {
  const [redPackets, { messages: lastUserMessages }] = await Promise.all([
    readRedPacketMessages(chatId),
    MessageRepository.getMemberMessages(chatId, {
      isCurrentUser: true,
      limit: PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT + 1,
    }),
  ]);
  const redPacketIds = new Set(redPackets.map(({ id }) => id));
  return [...redPackets, ...lastUserMessages.filter(({ id }) => !redPacketIds.has(id))];
}

interface ChatSnapshot {
  /**
   * The role's record from before its chat was read. If the record has changed since then,
   * `messages` may be outdated.
   */
  contact: Contact;
  messages: LocalMessage[];
}

/**
 * Corrects the lists of unclaimed money in the roles' records, so that the lists match the messages
 * in the chats.
 */
function correctUnclaimedMoneyLists(chats: readonly ChatSnapshot[]): void {
  const current = getContacts();
  const reconciled = current.map((contact) => {
    const chat = chats.find((read) => read.contact.id === contact.id);
    // Skip a role whose lists have changed while its chat was being read. The messages that were
    // read may lack this change.
    const isUnchanged =
      chat?.contact.pendingTransferMessages === contact.pendingTransferMessages &&
      chat?.contact.pendingRedPacketMessages === contact.pendingRedPacketMessages;
    if (!chat || !isUnchanged) return contact;
    return reconcileContactPendingFromMessages(contact, chat.messages) ?? contact;
  });
  if (reconciled.some((contact, i) => contact !== current[i])) setContacts(() => reconciled);
}

/**
 * Updates the roles' lists of pending messages, such as unopened red packets (gifts of money), from
 * the messages in their chats. Changes nothing if a chat cannot be read. Never rejects.
 */
async function updateUnclaimedMoneyFromChats(contacts: readonly Contact[]): Promise<void> {
  // Do nothing while the database is closed. All chats would seem to be empty, so the app would
  // clear the roles' lists of pending messages.
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const chats = await Promise.all(
      contacts.map(async (contact) => ({
        contact,
        messages: await readTransferAndRedPacketMessages(contact.id),
      })),
    );
    if (!signal.aborted) correctUnclaimedMoneyLists(chats);
  } catch (error) {
    logger.warning('Failed to reconcile pending messages:', error);
  }
}

/**
 * Corrects the lists of pending transfers and red packets (gifts of money) in a role's record. Never
 * rejects.
 */
export const reconcileContactPendingById = (contactId: string): Promise<void> =>
  updateUnclaimedMoneyFromChats(getContacts().filter(({ id }) => id === contactId));

/**
 * Corrects the lists of pending transfers and red packets (gifts of money) in the records of all
 * roles. Never rejects.
 */
export const reconcileAllContactsPending = (): Promise<void> =>
  updateUnclaimedMoneyFromChats(
    getContacts().filter(
      ({ pendingTransferMessages = [], pendingRedPacketMessages = [] }) =>
        pendingTransferMessages.length > 0 || pendingRedPacketMessages.length > 0,
    ),
  );

const unclaimedMoneyListCorrectors = {
  reconcileContact: reconcileContactPendingById,
  reconcileAll: reconcileAllContactsPending,
};

/**
 * Returns functions that correct the lists of unclaimed money (transfers and red packets) in the
 * roles' records. The object is the same in each render, so effects can depend on it.
 */
export const useReconcilePendingMessages = () => unclaimedMoneyListCorrectors;
