import { logger } from '@/core/diagnostics';
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { normalizeInterruptedImageUploads } from '../interruptedUploads';
import { removeDuplicateMessages } from '../messageUtils';
import type { GenerateOptions } from '../types';

/**
 * Returns the chat's latest messages for the prompt, oldest first. `memoryCount` limits their
 * number. Also reads the database, because an open chat may show only old messages. Never rejects.
 */
export async function readRecentMessages(
  { id, memoryCount }: Contact,
  shownMessages: readonly LocalMessage[],
  options: GenerateOptions,
): Promise<LocalMessage[]> {
  const { allMsgs, newMsgs = [], questionId, replaces } = options;
  const limit = memoryCount || DEFAULT_MEMORY_COUNT;
  // A reply that replaces an earlier one needs no messages after the question. If the question is
  // old, the newest messages could all be later.
  const beforeId = replaces ? questionId : undefined;
  const storedMessages = await readStoredMessages(id, { limit, beforeId });
  const givenMessages = allMsgs ?? [...shownMessages, ...newMsgs];
  const messages = removeDuplicateMessages([...storedMessages, ...givenMessages]);
  return selectMessagesForReply(messages, options)
    .sort((a, b) => a.createdAt - b.createdAt)
    .slice(-limit);
}

function selectMessagesForReply(
  messages: readonly LocalMessage[],
  { questionId, replaces }: GenerateOptions,
): LocalMessage[] {
  const replacedIds = new Set(replaces?.map(({ id }) => id));
  const question = messages.find(({ id }) => id === questionId);
  const askedAt = question?.createdAt || Infinity;
  return messages.filter((message) => {
    if (isAwaitingModeration(message)) return false;
    // A replaced message may have the same time as the question.
    if (replacedIds.has(message.id)) return false;
    if (message.createdAt <= askedAt) return true;
    // The user's later messages get separate replies. The role's later messages are part of the
    // chat, unless the new reply replaces them.
    return message.role !== 'user' && !replaces;
  });
}

async function readStoredMessages(
  chatId: string,
  options: { limit: number; beforeId?: string },
): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    const stored = await MessageRepository.getMessages(chatId, options);
    return normalizeInterruptedImageUploads(stored).updatedMessages;
  } catch (error) {
    // If the database fails, continue with the messages that the chat shows.
    logger.error('Failed to read the messages of a chat:', error);
    return [];
  }
}
