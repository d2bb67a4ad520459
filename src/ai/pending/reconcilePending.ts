import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { getContacts, setContacts } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { isDatabaseInitialized } from '@/store';
import { derivePendingMessagesFromChat, shouldReconcilePendingMessages } from './pendingMessages';
import { readDecidingMessages } from './readDecidingMessages';

/** The role with what really awaits the user in its chat, or nothing when its record is right. */
export const reconcileContactPendingFromMessages = (
  contact: Contact,
  messages: readonly LocalMessage[],
): Contact | undefined =>
  shouldReconcilePendingMessages(contact, messages)
    ? { ...contact, ...derivePendingMessagesFromChat(messages, contact.pendingTransferMessages) }
    : undefined;

/** What came into a list while the chat was read is not among the messages that were read. */
const hasSameLists = (a: Contact, b: Contact): boolean =>
  a.pendingTransferMessages === b.pendingTransferMessages &&
  a.pendingRedPacketMessages === b.pendingRedPacketMessages;

async function reconcile(contacts: readonly Contact[]): Promise<void> {
  // A closed database knows of no chat, and nothing would seem to wait.
  if (!isDatabaseInitialized()) return;
  const signal = getSessionSignal();
  const chats = await Promise.all(
    contacts.map(async (contact) => ({
      contact,
      messages: await readDecidingMessages(contact.id),
    })),
  );
  if (signal.aborted) return;

  const current = getContacts();
  const reconciled = current.map((contact) => {
    const read = chats.find((chat) => chat.contact.id === contact.id);
    if (!read || !hasSameLists(read.contact, contact)) return contact;
    return reconcileContactPendingFromMessages(contact, read.messages) ?? contact;
  });
  if (reconciled.some((contact, i) => contact !== current[i])) setContacts(() => reconciled);
}

/** Nobody waits for this, and the next look at the chats tries again. */
const reconcileQuietly = (contacts: readonly Contact[]): Promise<void> =>
  reconcile(contacts).catch((error: unknown) => {
    logger.warning('Failed to reconcile pending messages:', error);
  });

/** Brings one role's record in line with its chat. */
export const reconcileContactPendingById = (contactId: string): Promise<void> =>
  reconcileQuietly(getContacts().filter(({ id }) => id === contactId));

/** The same for every role that seems to wait for the user. */
export const reconcileAllContactsPending = (): Promise<void> =>
  reconcileQuietly(
    getContacts().filter(
      ({ pendingTransferMessages = [], pendingRedPacketMessages = [] }) =>
        pendingTransferMessages.length > 0 || pendingRedPacketMessages.length > 0,
    ),
  );

const reconcilers = {
  reconcileContact: reconcileContactPendingById,
  reconcileAll: reconcileAllContactsPending,
};

export const useReconcilePendingMessages = () => reconcilers;
