import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { isDatabaseInitialized, MessageRepository, type MessageCursor } from '@/store';
import {
  derivePendingMessagesFromChat,
  PENDING_TRANSFER_HINT_USER_MESSAGE_LIMIT,
  shouldReconcilePendingMessages,
  type MessagesForReconciling,
} from './pendingMessages';

/*
 * A role's record lists the role's messages for which the chat list shows a hint: transfers that the
 * user has neither accepted nor refused, and unopened red packets (gifts of money). These lists can
 * be wrong, for example after the user has opened a red packet on another device. The functions in
 * this file correct them.
 */

/** Corrects a role's lists of pending messages. Never rejects. */
export const reconcileContactPendingById = (contactId: string): Promise<void> =>
  reconcilePendingMessages(getContacts().filter(({ id }) => id === contactId));

/**
 * Corrects the lists of pending messages of all roles. Skips roles whose lists are both empty. If
 * any chat cannot be loaded, changes no role. Never rejects.
 */
export const reconcileAllContactsPending = (): Promise<void> =>
  reconcilePendingMessages(
    getContacts().filter(
      ({ pendingTransferMessages = [], pendingRedPacketMessages = [] }) =>
        pendingTransferMessages.length > 0 || pendingRedPacketMessages.length > 0,
    ),
  );

interface ChatSnapshot {
  /** The role's record from before the app loaded the messages. */
  contact: Contact;
  messages: MessagesForReconciling;
}

async function reconcilePendingMessages(contacts: readonly Contact[]): Promise<void> {
  // Do nothing while the database is closed. All chats would seem to be empty, so the app would
  // clear the roles' lists.
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const chats = await Promise.all(
      contacts.map(async (contact): Promise<ChatSnapshot> => ({
        contact,
        messages: await readMessagesForReconciling(contact.id),
      })),
    );
    if (!signal.aborted) updatePendingMessagesOfRoles(chats);
  } catch (error) {
    logger.warning('Failed to reconcile pending messages:', error);
  }
}

async function readMessagesForReconciling(chatId: string): Promise<MessagesForReconciling> {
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
    // If the role's lists have changed while the app was loading the chat, skip the role, because
    // the loaded messages may be outdated.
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
 * already correct.
 */
export const reconcileContactPendingFromMessages = (
  contact: Contact,
  messages: MessagesForReconciling,
): Contact | undefined =>
  shouldReconcilePendingMessages(contact, messages)
    ? { ...contact, ...derivePendingMessagesFromChat(messages, contact.pendingTransferMessages) }
    : undefined;

const RECONCILE_FUNCTIONS = {
  reconcileContact: reconcileContactPendingById,
  reconcileAll: reconcileAllContactsPending,
};

/** Returns functions that correct the lists of pending messages. The object never changes. */
export const useReconcilePendingMessages = () => RECONCILE_FUNCTIONS;
