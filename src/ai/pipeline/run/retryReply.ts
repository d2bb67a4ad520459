import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { removeDuplicateMessages } from '../messageUtils';
import type { ReplyGenerationInput } from '../types';
import { generateReply } from './generateReply';
import { retryReplyWithoutPayingTwice } from './replyOrders';

/** Whether the role answers this message. Texts that moderation has not checked get no reply yet. */
const isQuestion = (message: LocalMessage): boolean =>
  message.role === 'user' && !isAwaitingModeration(message);

/**
 * Requests another reply to the user's last message. Once stored, the new reply replaces everything
 * that the role has written since that message. Shows failures in the chat, and never rejects.
 */
export async function retryReply(input: ReplyGenerationInput): Promise<void> {
  const { contact, messages } = input;
  const question = messages.findLast(isQuestion);
  if (!contact || !question) return;
  const signal = getSessionSignal();
  const replaces = await findRoleMessagesAfterQuestion(contact.id, question, messages);
  if (signal.aborted) return;
  await retryReplyWithoutPayingTwice(question.id, (orderOptions) =>
    generateReply(input, {
      ...orderOptions,
      questionId: question.id,
      replaces,
      // Do not wait for other replies to this question that are in progress, because the new reply
      // replaces them, too.
      bypassConcurrentGuard: true,
    }),
  );
}

/**
 * Returns what the role has written between the question and the user's next message. Also reads
 * the database, because the chat may not show all of these messages yet.
 */
async function findRoleMessagesAfterQuestion(
  chatId: string,
  question: LocalMessage,
  shownMessages: readonly LocalMessage[],
): Promise<LocalMessage[]> {
  const shownAfter = shownMessages.slice(shownMessages.indexOf(question) + 1);
  const storedAfter = await readStoredMessagesAfter(chatId, question);
  const nextQuestionTime = storedAfter.find(isQuestion)?.createdAt ?? Infinity;
  return removeDuplicateMessages([...shownAfter, ...storedAfter]).filter(
    ({ role, createdAt }) => role === 'assistant' && createdAt < nextQuestionTime,
  );
}

/** The maximum number of messages to read after the question. Replies are always shorter. */
const MAX_MESSAGES_TO_READ = 100;

/** Returns the stored messages after the given message, oldest first. Never rejects. */
async function readStoredMessagesAfter(
  chatId: string,
  { id, createdAt }: LocalMessage,
): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    return await MessageRepository.getMessages(chatId, {
      afterId: id,
      // `afterId` has no effect if the message itself is not stored yet, so also pass a time just
      // before the message.
      afterTime: createdAt - 1,
      limit: MAX_MESSAGES_TO_READ,
    });
  } catch (error) {
    // Continue without the stored messages. The new reply then replaces only the messages that the
    // chat shows.
    logger.error('Failed to read the replies to a message:', error);
    return [];
  }
}
