import { getSessionSignal } from '@/core/events';
import type { LocalMessage } from '@/model';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { removeDuplicateMessages } from '../messageUtils';
import type { ReplyGenerationInput } from '../types';
import { generateReply } from './generateReply';
import { readStoredMessages } from './readStoredMessages';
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
  const replaces = await findRepliesTo(question, contact.id, messages);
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

/** The maximum number of messages to read after the question. Replies are always shorter. */
const MAX_MESSAGES_TO_READ = 100;

/**
 * Returns what the role has written between the question and the user's next message. Also reads
 * the database, because the chat may not show all of these messages yet.
 */
async function findRepliesTo(
  question: LocalMessage,
  chatId: string,
  shownMessages: readonly LocalMessage[],
): Promise<LocalMessage[]> {
  const shownAfter = shownMessages.slice(shownMessages.indexOf(question) + 1);
  const storedAfter = await readStoredMessages(chatId, {
    afterId: question.id,
    // `afterId` has no effect if the question itself is not stored yet, so also pass a time just
    // before the question.
    afterTime: question.createdAt - 1,
    limit: MAX_MESSAGES_TO_READ,
  });
  const nextQuestionTime = storedAfter.find(isQuestion)?.createdAt ?? Infinity;
  return removeDuplicateMessages([...shownAfter, ...storedAfter]).filter(
    ({ role, createdAt }) => role === 'assistant' && createdAt < nextQuestionTime,
  );
}
