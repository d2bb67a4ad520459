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
 * Returns the role's record with corrected lists of pending messages, or undefined if the lists are
 * already correct.
 */
export const reconcileContactPendingFromMessages = (
  contact: Contact,
  messages: readonly LocalMessage[],
): Contact | undefined =>
  shouldReconcilePendingMessages(contact, messages)
    ? { ...contact, ...derivePendingMessagesFromChat(messages, contact.pendingTransferMessages) }
    : undefined;

/**
 * Returns all red packets (gifts of money) of a chat, oldest first. Keep this order, because the
 * result is compared item by item with the list that is stored for the role.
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
async function readMessagesForMoneyCheck(chatId: string): Promise<LocalMessage[]> {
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
 * Compares the stored lists of money that roles have offered to the user with the messages in
 * `chats`. Corrects the lists that are outdated.
 */
function correctMoneyOfferedByRolesToUser(chats: readonly ChatSnapshot[]): void {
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
 * Reads the chats with these roles, and corrects the stored lists of money that the user has not
 * accepted yet. Changes nothing if a chat cannot be read, and never rejects.
 */
async function recheckMoneyOfferedByRolesToUser(contacts: readonly Contact[]): Promise<void> {
  // Do nothing while the database is closed. All chats would seem to be empty, so the app would
  // clear the roles' lists of pending messages.
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  try {
    const chats = await Promise.all(
      contacts.map(async (contact) => ({
        contact,
        messages: await readMessagesForMoneyCheck(contact.id),
      })),
    );
    if (!signal.aborted) correctMoneyOfferedByRolesToUser(chats);
  } catch (error) {
    logger.warning('Failed to reconcile pending messages:', error);
  }
}

/**
 * Compares the stored list of money that a role has offered to the user with the messages in the
 * chat, and corrects the list. Never rejects.
 */
export const reconcileContactPendingById = (contactId: string): Promise<void> =>
  recheckMoneyOfferedByRolesToUser(getContacts().filter(({ id }) => id === contactId));

/**
 * Compares the stored lists of money that roles have offered to the user with the messages in the
 * chats, and corrects the lists. Skips roles with empty lists, and never rejects.
 */
export const reconcileAllContactsPending = (): Promise<void> =>
  recheckMoneyOfferedByRolesToUser(
    getContacts().filter(
      ({ pendingTransferMessages = [], pendingRedPacketMessages = [] }) =>
        pendingTransferMessages.length > 0 || pendingRedPacketMessages.length > 0,
    ),
  );

const MONEY_LIST_CORRECTION_FUNCTIONS = {
  reconcileContact: reconcileContactPendingById,
  reconcileAll: reconcileAllContactsPending,
};

/**
 * The two functions above, as a hook for components. The hook has no state and returns the same
 * object in each render, so effects can depend on it.
 */
export const useReconcilePendingMessages = () => MONEY_LIST_CORRECTION_FUNCTIONS;
