import { persistedAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';

/**
 * By chat, the user's last message when the role could not be asked for want of a network. Like
 * the offline queue with these messages, it outlasts a restart and a sign-out.
 */
const unaskedRepliesAtom = persistedAtom<Record<string, string>>('unasked_replies', {});

export function noteUnaskedReply(chatId: string, messages: LocalMessage[]): void {
  const last = messages.findLast(({ role }) => role === 'user');
  if (last) store.set(unaskedRepliesAtom, (noted) => ({ ...noted, [chatId]: last.id }));
}

/** Whether the role is still to be asked. It says so once. */
export function takeUnaskedReply(chatId: string, messages: LocalMessage[]): boolean {
  const { [chatId]: messageId, ...others } = store.get(unaskedRepliesAtom);
  if (!messageId) return false;
  store.set(unaskedRepliesAtom, others);
  const unanswered = messages.find(({ id }) => id === messageId);
  if (!unanswered) return false;
  // The last bubbles of an earlier reply may stand below the message, but were written before it.
  return !messages.some(
    ({ role, createdAt }) => role === 'assistant' && createdAt > unanswered.createdAt,
  );
}
