import { atom } from 'jotai';
import { useMemo } from 'react';
import { getSessionSignal } from '@/core/events';
import {
  addMoment,
  commentMoment,
  contactsAtom,
  likeMoment,
  setContacts,
  updateRole,
  useAtomValue,
} from '@/core/state';
import type { Contact, LocalMessage, MomentComment, MomentItem } from '@/model';
import { applyPendingMessagesUpdate } from './pendingMessages';

interface PendingUpdate {
  type: 'add' | 'delete' | 'clear';
}

interface PendingTransfersUpdate extends PendingUpdate {
  addPendingTransferMessages?: LocalMessage[];
  deletePendingTransferMessages?: LocalMessage[];
}

interface PendingRedPacketsUpdate extends PendingUpdate {
  addPendingRedPacketMessages?: LocalMessage[];
  deletePendingRedPacketMessages?: LocalMessage[];
}

/** Copies a value, so that later changes by the caller do not affect the stored role. */
function copyValue<T>(value: T): T {
  if (Array.isArray(value)) return [...value] as T;
  return typeof value === 'object' && value !== null ? { ...value } : value;
}

const createContactSetters = (defaultId: string, session: AbortSignal) => ({
  updateContact<K extends keyof Contact>(field: K, value: Contact[K], id = defaultId): void {
    updateRole(id, { [field]: copyValue(value) });
  },
  updateWholeContact(contact: Contact, id = contact.id): void {
    updateRole(id, () => contact);
  },
  addContact(contact: Contact): void {
    setContacts((contacts) => [contact, ...contacts]);
  },
  updateContactInteractionCount(interactionCount: number, id = defaultId): void {
    updateRole(id, { interactionCount });
  },
  /**
   * Clears the preview, but keeps the time of the last message, which determines the chat's
   * position in the list.
   */
  clearContactLastMessage(id = defaultId): void {
    updateRole(id, ({ lastAssistantMessage, lastMessageRole, lastMessageType, ...contact }) => ({
      ...contact,
      lastMessage: '',
    }));
  },
  updateContactPendingTransfers(update: PendingTransfersUpdate): void {
    const {
      type,
      addPendingTransferMessages: added,
      deletePendingTransferMessages: deleted,
    } = update;
    updateRole(defaultId, (contact) =>
      applyPendingMessagesUpdate(contact, 'pendingTransferMessages', { type, added, deleted }),
    );
  },
  updateContactPendingRedPackets(update: PendingRedPacketsUpdate): void {
    const {
      type,
      addPendingRedPacketMessages: added,
      deletePendingRedPacketMessages: deleted,
    } = update;
    updateRole(defaultId, (contact) =>
      applyPendingMessagesUpdate(contact, 'pendingRedPacketMessages', { type, added, deleted }),
    );
  },
  addMoment: (moment: MomentItem): void => addMoment(session, moment),
  likeMoment: (momentId: string, likerId = defaultId): void =>
    likeMoment(session, momentId, likerId),
  commentMoment: (momentId: string, comment: MomentComment): void =>
    commentMoment(session, momentId, comment),
});

/**
 * Returns a role and functions that change it. The functions stay the same until the id or the
 * session changes.
 */
export function useContact(contactId: string) {
  const contactAtom = useMemo(
    () => atom((get) => get(contactsAtom).find(({ id }) => id === contactId)),
    [contactId],
  );
  const session = getSessionSignal();
  const setters = useMemo(() => createContactSetters(contactId, session), [contactId, session]);
  return { contact: useAtomValue(contactAtom), ...setters };
}
