import { persistedAtom, store } from '@/core/state';
import type { LocalMessage } from '@/model';

interface UnaskedReply {
  /** The user's last message. */
  messageId: string;
  since: number;
}

/**
 * By chat, since when the role is to be asked for a reply. It outlasts a restart and a sign-out,
 * as the messages do that wait for a network.
 */
const unaskedRepliesAtom = persistedAtom<Record<string, UnaskedReply>>('unasked_replies', {});

export function noteUnaskedReply(chatId: string, messages: LocalMessage[]): void {
  const last = messages.findLast(({ role }) => role === 'user');
  if (!last) return;
  const note = { messageId: last.id, since: Date.now() };
  store.set(unaskedRepliesAtom, (noted) => ({ ...noted, [chatId]: note }));
}

/** Whether the role is still to be asked about these messages. It says so once. */
export function takeUnaskedReply(chatId: string, messages: LocalMessage[]): boolean {
  const { [chatId]: note, ...others } = store.get(unaskedRepliesAtom);
  if (!note || !messages.some(({ id }) => id === note.messageId)) return false;
  store.set(unaskedRepliesAtom, others);
  // The last bubbles of an earlier reply may stand below the message, but were written before.
  return !messages.some(({ role, createdAt }) => role === 'assistant' && createdAt > note.since);
}
