import { addMoment, commentMoment, likeMoment, setContacts, updateRole } from '@/core/state';
import type { Contact, LocalMessage, MomentComment, MomentItem } from '@/model';
import { applyPendingMessagesUpdate, type UnclaimedMoneyListChange } from './pendingMessages';

/* The functions that `useContact` returns in addition to the role. */

/** Copies a value, so that later changes by the caller do not affect the stored role. */
function copyShallowly<T>(value: T): T {
  if (Array.isArray(value)) return [...value] as T;
  return typeof value === 'object' && value !== null ? { ...value } : value;
}

/**
 * Functions that change fields of the role `contactId`, or of the role `id` if that is given. They
 * do nothing if the role no longer exists.
 */
export const createContactSetters = (contactId: string) => ({
  updateContact<K extends keyof Contact>(field: K, value: Contact[K], id = contactId): void {
    updateRole(id, { [field]: copyShallowly(value) });
  },
  /**
   * Clears the preview, but keeps the time of the last message, which determines the chat's
   * position in the list.
   */
  clearContactLastMessage(id = contactId): void {
    updateRole(id, ({ lastAssistantMessage, lastMessageRole, lastMessageType, ...contact }) => ({
      ...contact,
      lastMessage: '',
    }));
  },
});

interface UnclaimedTransferListUpdate {
  type: UnclaimedMoneyListChange['type'];
  addPendingTransferMessages?: LocalMessage[];
  deletePendingTransferMessages?: LocalMessage[];
}

interface UnclaimedRedPacketListUpdate {
  type: UnclaimedMoneyListChange['type'];
  addPendingRedPacketMessages?: LocalMessage[];
  deletePendingRedPacketMessages?: LocalMessage[];
}

/**
 * Returns functions that change the role's lists of unclaimed transfers and red packets (gifts of
 * money).
 */
export const createUnclaimedMoneyListUpdaters = (contactId: string) => ({
  updateContactPendingTransfers(update: UnclaimedTransferListUpdate): void {
    const change: UnclaimedMoneyListChange = {
      type: update.type,
      added: update.addPendingTransferMessages,
      deleted: update.deletePendingTransferMessages,
    };
    updateRole(contactId, (contact) =>
      applyPendingMessagesUpdate(contact, 'pendingTransferMessages', change),
    );
  },
  updateContactPendingRedPackets(update: UnclaimedRedPacketListUpdate): void {
    const change: UnclaimedMoneyListChange = {
      type: update.type,
      added: update.addPendingRedPacketMessages,
      deleted: update.deletePendingRedPacketMessages,
    };
    updateRole(contactId, (contact) =>
      applyPendingMessagesUpdate(contact, 'pendingRedPacketMessages', change),
    );
  },
});

/**
 * The app does not call the returned functions yet, but keep them: they are part of the public
 * interface of `src/roles`. The functions for moments (posts in the feed) do nothing after
 * `session` has ended.
 */
export const createContactAndMomentSetters = (contactId: string, session: AbortSignal) => ({
  updateWholeContact(contact: Contact, id = contact.id): void {
    updateRole(id, () => contact);
  },
  addContact(contact: Contact): void {
    setContacts((contacts) => [contact, ...contacts]);
  },
  updateContactInteractionCount(interactionCount: number, id = contactId): void {
    updateRole(id, { interactionCount });
  },
  addMoment: (moment: MomentItem): void => addMoment(session, moment),
  likeMoment: (momentId: string, likerId = contactId): void =>
    likeMoment(session, momentId, likerId),
  commentMoment: (momentId: string, comment: MomentComment): void =>
    commentMoment(session, momentId, comment),
});
