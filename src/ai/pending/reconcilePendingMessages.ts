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
 * A role's record has two lists of pending messages: transfers that the user has neither accepted
 * nor refused, and unopened red packets (gifts of money). The lists can be wrong, for example after
 * the user has opened a red packet on another device. To reconcile them means to derive them again
 * from the messages in the chat.
 */

/**
 * Updates a role's lists of pending transfers and unopened red packets (gifts of money), based on
 * the messages in the chat. Never rejects.
 */
export const reconcileContactPendingById = (contactId: string): Promise<void> =>
  reconcilePendingMessages(getContacts().filter(({ id }) => id === contactId));

/**
 * Corrects the lists of pending transfers and red packets (gifts of money) in the roles' records.
 * Skips roles whose lists are both empty. Never rejects. If any chat cannot be loaded, changes no
 * role.
 */
export const reconcileAllContactsPending = (): Promise<void> =>
  reconcilePendingMessages(
    getContacts().filter(
      ({ pendingTransferMessages = [], pendingRedPacketMessages = [] }) =>
        pendingTransferMessages.length > 0 || pendingRedPacketMessages.length > 0,
    ),
  );

const RECONCILE_FUNCTIONS = {
  reconcileContact: reconcileContactPendingById,
  reconcileAll: reconcileAllContactsPending,
};

/** Returns the same object in each render, so effects can depend on it. */
export const useReconcilePendingMessages = () => RECONCILE_FUNCTIONS;

interface ChatSnapshot {
  /** The role's record from before the app loaded the messages. */
  contact: Contact;
  messages: LocalMessage[];
}

async function reconcilePendingMessages(contacts: readonly Contact[]): Promise<void> {
  // Do nothing while the database is closed. All chats would seem to be empty, so the app would
  // clear the roles' lists of pending messages.
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const chats = await Promise.all(
      contacts.map(async (contact): Promise<ChatSnapshot> => ({
        contact,
        messages: await readRedPacketsAndLastUserMessages(contact.id),
      })),
    );
    if (!signal.aborted) updatePendingMessagesOfRoles(chats);
  } catch (error) {
    logger.warning('Failed to reconcile pending messages:', error);
  }
}

/**
 * Returns all red packets (gifts of money) and the user's latest messages, in chronological order.
 * The user's messages are needed because the hint about a transfer disappears after a certain
 * number of them.
 */
async function readRedPacketsAndLastUserMessages(chatId: string): Promise<LocalMessage[]> {
  const [redPackets, { messages: lastUserMessages }] = await Promise.all([
    readRedPackets(chatId),
    MessageRepository.getMemberMessages(chatId, {
      isCurrentUser: true,
      limit: PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT + 1,
    }),
  ]);
  return [...redPackets, ...lastUserMessages].sort((a, b) => a.createdAt - b.createdAt);
}

/** Returns all red packets of a chat, oldest first. */
async function readRedPackets(chatId: string): Promise<LocalMessage[]> {
  const newestFirst: LocalMessage[] = [];
  let cursor: MessageCursor | undefined;
  do {
    const options = { limit: 100, cursor };
    const page = await MessageRepository.getMessagesByActionType(chatId, 'red_packet', options);
    newestFirst.push(...page.messages);
    cursor = page.nextCursor;
  } while (cursor);
  return newestFirst.reverse();
}

function updatePendingMessagesOfRoles(chats: readonly ChatSnapshot[]): void {
  const current = getContacts();
  const reconciled = current.map((contact) => {
    const chat = chats.find((read) => read.contact.id === contact.id);
    // If the role's pending messages have changed while the app was loading the chat, skip the
    // role, because the loaded messages may be outdated.
    const isUnchanged =
      chat?.contact.pendingTransferMessages === contact.pendingTransferMessages &&
      chat?.contact.pendingRedPacketMessages === contact.pendingRedPacketMessages;
    if (!chat || !isUnchanged) return contact;
    return reconcileContactPendingFromMessages(contact, chat.messages) ?? contact;
  });
  if (reconciled.some((contact, i) => contact !== current[i])) setContacts(() => reconciled);
}

/**
 * Returns the role's record with corrected lists of pending messages, or undefined if the lists are
 * already correct. `messages` are the messages of the role's chat, oldest first.
 */
export const reconcileContactPendingFromMessages = (
  contact: Contact,
  messages: readonly LocalMessage[],
): Contact | undefined =>
  shouldReconcilePendingMessages(contact, messages)
    ? { ...contact, ...derivePendingMessagesFromChat(messages, contact.pendingTransferMessages) }
    : undefined;
