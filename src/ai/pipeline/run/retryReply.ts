import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository, ownsChats, shouldUseDatabase } from '@/store';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { removeDuplicateMessages } from '../messageUtils';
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
 * Requests another reply to the user's last message. The earlier reply stays in the chat until the
 * new reply is stored. Shows failures in the chat, and never rejects.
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
        // Store the order before it is sent. If the app then crashes, the next retry uses the same
        // key, and the user does not pay again.
        if (state !== 'ended') storeRetryOrder(contact.id, order);
      },
      onStored: () => removeRetryOrder(contact.id, order),
    });
  } finally {
    endRetryAttempt(order);
  }
  // If another tab has taken over the chats, keep the order, so that the user does not pay again
  // for a retry in that tab. A sign-out deletes all orders.
  const isHandedOver = signal.aborted || !ownsChats();
  if (!isHandedOver && isOrderOver(outcome)) removeRetryOrder(contact.id, order);
}

/** The max number of messages to read from the database. A reply always has fewer messages. */
const MAX_REPLY_MESSAGES = 100;

/**
 * Returns the role's replies to a message of the user, including stored messages that the chat does
 * not show yet. `shownAfter` contains the messages that the chat shows after the question.
 */
async function readRepliesToQuestion(
  chatId: string,
  questionId: string,
  shownAfter: LocalMessage[],
): Promise<LocalMessage[]> {
  const storedAfter = await readStoredMessagesAfter(chatId, questionId);
  const later = removeDuplicateMessages([...shownAfter, ...storedAfter]);
  // The user's next message marks the end of the replies. If the chat was opened at an old message,
  // the next message may be only in the database.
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
    // If the database fails, the new reply replaces only the messages that the chat shows.
    logger.error('Failed to read the replies to a message:', error);
    return [];
  }
}
