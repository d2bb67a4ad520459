import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { removeDuplicateMessages } from '../messageUtils';
import type { ReplyGenerationInput } from '../types';
import { generateReply } from './generateReply';
import { retryReplyWithoutPayingTwice } from './replyOrders';

/**
 * Requests another reply to the user's last message. The earlier reply stays in the chat until the
 * new reply is stored. Shows failures in the chat, and never rejects.
 */
export async function retryReply(input: ReplyGenerationInput): Promise<void> {
  const { contact } = input;
  const messages = input.messages.filter((message) => !isAwaitingModeration(message));
  const last = messages.findLastIndex(({ role }) => role === 'user');
  const question = messages[last];
  if (!contact || !question) return;
  const signal = getSessionSignal();
  const replaces = await findRoleRepliesToUserMessage(
    contact.id,
    question,
    messages.slice(last + 1),
  );
  if (signal.aborted) return;
  await retryReplyWithoutPayingTwice(question.id, (orderOptions) =>
    generateReply(input, {
      ...orderOptions,
      allMsgs: messages.slice(0, last + 1),
      questionId: question.id,
      replaces,
      // Do not wait for other replies to this question that are in progress, because the new reply
      // replaces them, too.
      bypassConcurrentGuard: true,
    }),
  );
}

/**
 * How many messages to read after the user's message. A reply always has fewer messages, so the
 * whole reply is found.
 */
const MAX_MESSAGES_TO_READ = 100;

/**
 * Returns the role's replies to one message of the user. Also reads the database, because the chat
 * may not show all replies yet. `shownReplies` contains the replies that the chat shows.
 */
async function findRoleRepliesToUserMessage(
  chatId: string,
  question: LocalMessage,
  shownReplies: LocalMessage[],
): Promise<LocalMessage[]> {
  const storedAfter = await readStoredMessagesAfter(chatId, question);
  // Leave out messages after the user's next message, because they reply to that message.
  const nextQuestion = storedAfter.find(
    (message) => message.role === 'user' && !isAwaitingModeration(message),
  );
  const end = nextQuestion?.createdAt ?? Infinity;
  return removeDuplicateMessages([...shownReplies, ...storedAfter]).filter(
    ({ role, createdAt }) => role === 'assistant' && createdAt < end,
  );
}

/** Returns the stored messages after the given message, oldest first. Never rejects. */
async function readStoredMessagesAfter(
  chatId: string,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    // If the message is not stored yet, `afterId` has no effect, so also pass the time. Subtract a
    // millisecond, to include messages with the same time.
    const options = { afterId: id, afterTime: createdAt - 1, limit: MAX_MESSAGES_TO_READ };
    return await MessageRepository.getMessages(chatId, options);
  } catch (error) {
    // Continue without the stored messages. The new reply then replaces only the old replies that
    // are loaded in the open chat.
    logger.error('Failed to read the replies to a message:', error);
    return [];
  }
}
