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
  // If the new reply replaces an earlier reply, read the messages before the user's question. The
  // newest messages could all be later than the question.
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
    // Leave out replaced replies before comparing the times, because a reply can have the same time
    // as the user's question.
    if (replacedIds.has(message.id)) return false;
    if (message.createdAt <= askedAt) return true;
    // Leave out the user's messages after the question, because they get separate replies. If the
    // new reply replaces an earlier reply, also leave out the role's messages after the question.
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
