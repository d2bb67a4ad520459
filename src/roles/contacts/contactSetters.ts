import { addMoment, commentMoment, likeMoment, setContacts, updateRole } from '@/core/state';
import type { Contact, LocalMessage, MomentComment, MomentItem } from '@/model';
import { applyPendingMessagesUpdate, type UnclaimedPaymentListChange } from './pendingMessages';

/* The functions that `useContact` returns in addition to the role. */

/** Copies a value, so that later changes by the caller do not affect the stored role. */
function copyShallowly<T>(value: T): T {
  if (Array.isArray(value)) return [...value] as T;
  return typeof value === 'object' && value !== null ? { ...value } : value;
}

/**
 * Functions that change fields of a role. By default, they change the role `contactId`. They do
 * nothing if the role no longer exists.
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

/**
 * Functions that the app itself does not call. Do not delete them, because they are part of the
 * public interface of `src/roles`.
 */
export const createLegacyContactSetters = (contactId: string) => ({
  updateWholeContact(contact: Contact, id = contact.id): void {
    updateRole(id, () => contact);
  },
  /** Adds another role to the top of the list. */
  addContact(contact: Contact): void {
    setContacts((contacts) => [contact, ...contacts]);
  },
  updateContactInteractionCount(interactionCount: number, id = contactId): void {
    updateRole(id, { interactionCount });
  },
});

interface PendingTransfersUpdate {
  type: UnclaimedPaymentListChange['type'];
  addPendingTransferMessages?: LocalMessage[];
  deletePendingTransferMessages?: LocalMessage[];
}

interface PendingRedPacketsUpdate {
  type: UnclaimedPaymentListChange['type'];
  addPendingRedPacketMessages?: LocalMessage[];
  deletePendingRedPacketMessages?: LocalMessage[];
}

/**
 * Functions that change the role's lists of unanswered transfers and red packets (gifts of money).
 */
export const createPendingPaymentSetters = (contactId: string) => ({
  updateContactPendingTransfers({
    type,
    addPendingTransferMessages: added,
    deletePendingTransferMessages: deleted,
  }: PendingTransfersUpdate): void {
    updateRole(contactId, (contact) =>
      applyPendingMessagesUpdate(contact, 'pendingTransferMessages', { type, added, deleted }),
    );
  },
  updateContactPendingRedPackets({
    type,
    addPendingRedPacketMessages: added,
    deletePendingRedPacketMessages: deleted,
  }: PendingRedPacketsUpdate): void {
    updateRole(contactId, (contact) =>
      applyPendingMessagesUpdate(contact, 'pendingRedPacketMessages', { type, added, deleted }),
    );
  },
});

/**
 * Functions with which a role posts, likes and comments on moments (posts in the user's feed). They
 * do nothing after a sign-out.
 */
export const createRoleFeedActions = (contactId: string, session: AbortSignal) => ({
  addMoment: (moment: MomentItem): void => addMoment(session, moment),
  likeMoment: (momentId: string, likerId = contactId): void =>
    likeMoment(session, momentId, likerId),
  commentMoment: (momentId: string, comment: MomentComment): void =>
    commentMoment(session, momentId, comment),
});
