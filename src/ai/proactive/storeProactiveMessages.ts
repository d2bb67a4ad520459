import { getServerTime } from '@/core/api/serverTime';
import { appEvents, EVENTS, rejectIfAborted } from '@/core/events';
import { atomStore, getContacts, setContacts, unreadAtom } from '@/core/state';
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository } from '@/store';
import { applyInactiveAssistantMessageToListState } from '../pipeline/delivery/chatListState';
import { storeReplyMessages } from '../pipeline/delivery/storeReplyMessages';
import { updateMoneyOfferedByRoleToUser } from '../pipeline/delivery/updateMoneyOfferedByRoleToUser';

/** Shows the last message in the chat list, and increases the number of unread messages. */
function updateChatList(contactId: string, messages: LocalMessage[], currentUserId: string): void {
  let list = { contacts: getContacts(), unread: atomStore.get(unreadAtom) };
  for (const message of messages) {
    list = applyInactiveAssistantMessageToListState({
      ...list,
      message,
      contactId,
      currentUserId,
      // With `null`, the messages always count as unread. If the role's chat is open, the chat
      // itself resets the number of unread messages.
      activeChatContactId: null,
    });
  }
  setContacts(() => list.contacts);
  atomStore.set(unreadAtom, list.unread);
}

/** A role's message without a time. The time is set when the message is stored. */
export type ProactiveMessage = Pick<LocalMessage, 'id' | 'content'>;

/**
 * Stores messages that a role has written without being asked. The next sync uploads them. If the
 * chat is open, `BLOCKED_MESSAGE_NEW` makes the chat show and upload them immediately. Despite its
 * name, this event is for all roles.
 */
export async function storeProactiveMessages(
  role: Contact,
  writtenMessages: readonly ProactiveMessage[],
  currentUserId: string,
  signal: AbortSignal,
): Promise<void> {
  if (writtenMessages.length === 0) return;
  const latest = await rejectIfAborted(signal, MessageRepository.getLatest(role.id));
  // The newest message may come from a device whose clock is ahead, so give the new messages a
  // later time.
  const start = Math.max(getServerTime(), (latest?.createdAt ?? 0) + 1);
  const messages = writtenMessages.map((message, position): LocalMessage => ({
    ...message,
    role: 'assistant',
    createdAt: start + position,
    blockedWhenSent: role.blockedByUser ?? false,
  }));
  await rejectIfAborted(signal, storeReplyMessages(role.id, messages));
  updateChatList(role.id, messages, currentUserId);
  updateMoneyOfferedByRoleToUser(role.id, 'add', messages);
  appEvents.emit(EVENTS.BLOCKED_MESSAGE_NEW, { contactId: role.id, newMessages: messages });
}
