import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository, ownsChats, shouldUseDatabase } from '@/store';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { uniqueById } from '../messageUtils';
import type { ReplyInput, ReplyOutcome } from '../types';
import { generateReply } from './generateReply';
import {
  beginRetryAttempt,
  endRetryAttempt,
  isOrderOver,
  removeRetryOrder,
  storeRetryOrder,
} from './replyOrders';

/**
 * Has the role reply to the user's last message again. The earlier reply stays until the new one is
 * stored. Never rejects: the chat shows a failure.
 */
export async function retryReply(input: ReplyInput): Promise<void> {
  const { contact } = input;
  const messages = input.messages.filter((message) => !isAwaitingModeration(message));
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;
  const signal = getSessionSignal();
  const replaces = await readRepliesToQuestion(contact.id, question.id, messages.slice(last + 1));
  const order = beginRetryAttempt(contact.id, question.id);
  let outcome: ReplyOutcome;
  try {
    outcome = await generateReply(input, {
      allMsgs: messages.slice(0, last + 1),
      replaces,
      bypassConcurrentGuard: true,
      idempotencyKey: order.key,
      onJob(state) {
        // Called before the order is sent. If the app then crashes, the next retry uses the same key
        // and is not charged again.
        if (state !== 'ended') storeRetryOrder(contact.id, order);
      },
      onStored: () => removeRetryOrder(contact.id, order),
    });
  } finally {
    endRetryAttempt(order);
  }
  // If another tab owns the chats now, keep the order, so that a retry there is not charged again.
  // A sign-out deletes all orders.
  const isHandedOver = signal.aborted || !ownsChats();
  if (!isHandedOver && isOrderOver(outcome)) removeRetryOrder(contact.id, order);
}

/** Higher than the number of messages in any reply. */
const MAX_REPLY_MESSAGES = 100;

/**
 * Returns the role's replies to a message of the user, including stored messages that have not
 * appeared yet. `shownAfter` are the messages that the chat shows after the question.
 */
async function readRepliesToQuestion(
  chatId: string,
  questionId: string,
  shownAfter: LocalMessage[],
): Promise<LocalMessage[]> {
  const storedAfter = await readStoredMessagesAfter(chatId, questionId);
  const later = uniqueById([...shownAfter, ...storedAfter]);
  // If the chat was opened at an old message, it may not show the user's next message, but the
  // database has it.
  const nextQuestion = later.find(
    (message) => message.role === 'user' && !isAwaitingModeration(message),
  );
  const end = nextQuestion?.createdAt ?? Infinity;
  return later.filter(({ role, createdAt }) => role === 'assistant' && createdAt < end);
}

async function readStoredMessagesAfter(chatId: string, messageId: string): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    const options = { afterId: messageId, limit: MAX_REPLY_MESSAGES };
    return await MessageRepository.getMessages(chatId, options);
  } catch (error) {
    // Without the database, the new reply replaces only the messages that the chat shows.
    logger.error('Failed to read the replies to a message:', error);
    return [];
  }
}
