import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository, ownsChats, shouldUseDatabase } from '@/store';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import type { ReplyInput } from '../types';
import { generateReply } from './generateReply';
import {
  beginRetryAttempt,
  endRetryAttempt,
  isOrderOver,
  removeRetryOrder,
  storeRetryOrder,
} from './replyOrders';

/**
 * Has the role reply to the user's last message again. The old reply stays until the new one is
 * stored.
 */
export async function retryReply(input: ReplyInput): Promise<void> {
  const { contact } = input;
  const messages = input.messages.filter((message) => !isAwaitingModeration(message));
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;
  const signal = getSessionSignal();
  const replaces = await readReplies(contact.id, question, messages.slice(last + 1));
  const order = beginRetryAttempt(contact.id, question.id);
  const outcome = await generateReply(input, {
    allMsgs: messages.slice(0, last + 1),
    replaces,
    bypassConcurrentGuard: true,
    idempotencyKey: order.key,
    onJob(state) {
      // Stored before the order is sent: if the app crashes, the next retry uses the same key and
      // is not charged again.
      if (state !== 'ended') storeRetryOrder(contact.id, order);
    },
    onStored: () => removeRetryOrder(contact.id, order),
  }).finally(() => endRetryAttempt(order));
  // If another tab has the chats now, keep the order, so that a retry there is not charged again.
  // After a sign-out, there are no orders left to remove.
  const isHandedOver = signal.aborted || !ownsChats();
  if (!isHandedOver && isOrderOver(outcome)) removeRetryOrder(contact.id, order);
}

/** Higher than the number of messages in any reply. */
const MAX_REPLY_MESSAGES = 100;

/** Reads what the role has replied to a message, including what has not appeared yet. */
async function readReplies(
  chatId: string,
  { id }: LocalMessage,
  shown: LocalMessage[],
): Promise<LocalMessage[]> {
  const stored = shouldUseDatabase(chatId)
    ? await MessageRepository.getMessages(chatId, { afterId: id, limit: MAX_REPLY_MESSAGES })
    : [];
  const later = [
    ...new Map([...shown, ...stored].map((message) => [message.id, message])).values(),
  ];
  // If the chat was opened at an old message, it may not show the user's next message, but the
  // database has it.
  const next = later.find((message) => message.role === 'user' && !isAwaitingModeration(message));
  return later.filter(
    ({ role, createdAt }) => role === 'assistant' && !(next && createdAt >= next.createdAt),
  );
}
