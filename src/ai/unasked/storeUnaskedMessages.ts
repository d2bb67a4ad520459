import { getServerTime } from '@/core/api/serverTime';
import { appEvents, EVENTS, rejectIfAborted } from '@/core/events';
import { getContacts, setContacts, store, unreadAtom } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import { applyInactiveAssistantMessageToListState } from '../pipeline/delivery/listState';
import { storeReply } from '../pipeline/delivery/storeReply';
import { updatePendingMessages } from '../pipeline/delivery/updatePendingMessages';

function updateChatList(contactId: string, messages: LocalMessage[], currentUserId: string): void {
  const { contacts, unread } = messages.reduce(
    (state, message) =>
      applyInactiveAssistantMessageToListState({
        ...state,
        message,
        contactId,
        currentUserId,
        // An open chat clears its count as it shows the messages.
        activeChatContactId: null,
      }),
    { contacts: getContacts(), unread: store.get(unreadAtom) },
  );
  setContacts(() => contacts);
  store.set(unreadAtom, unread);
  updatePendingMessages(contactId, 'add', messages);
}

/** A role's message before it has a time. */
export type UnaskedMessage = Pick<LocalMessage, 'id' | 'content'>;

/**
 * Puts what a role has written unasked into its chat, below everything that is there, and into the
 * chat list. The chat may stand open under another page, and shows them then. Otherwise the upload
 * finds them in the store.
 */
export async function storeUnaskedMessages(
  role: Contact,
  written: readonly UnaskedMessage[],
  profileId: string,
  signal: AbortSignal,
): Promise<void> {
  if (written.length === 0) return;
  const latest = await rejectIfAborted(signal, MessageRepository.getLatest(role.id));
  // The newest message may come from a device whose clock is ahead.
  const start = Math.max(getServerTime(), (latest?.createdAt ?? 0) + 1);
  const messages = written.map((message, position): LocalMessage => ({
    ...message,
    role: 'assistant',
    createdAt: start + position,
    blockedWhenSent: role.blockedByUser ?? false,
  }));
  await rejectIfAborted(signal, storeReply(role.id, messages));
  updateChatList(role.id, messages, profileId);
  appEvents.emit(EVENTS.BLOCKED_MESSAGE_NEW, { contactId: role.id, newMessages: messages });
}
