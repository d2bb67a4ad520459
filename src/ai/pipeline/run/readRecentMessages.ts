import { logger } from '@/core/diagnostics';
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { normalizeInterruptedImageUploads } from '../interruptedUploads';
import type { GenerateOptions } from '../types';

/**
 * Returns the newest messages of a chat for the prompt, at most as many as the role's settings
 * allow. Also reads the database, because the open chat may show only old messages. Never rejects.
 */
export async function readRecentMessages(
  { id, memoryCount }: Contact,
  shown: readonly LocalMessage[],
  { allMsgs, newMsgs = [], replaces, questionId }: GenerateOptions,
): Promise<LocalMessage[]> {
  const limit = memoryCount || DEFAULT_MEMORY_COUNT;
  const givenMessages = allMsgs ?? [...shown, ...newMsgs];
  // If the new reply replaces an earlier one, read only the messages before the question, because
  // the new reply must not refer to later messages.
  const beforeId = replaces ? questionId : undefined;
  const stored = await readStoredMessages(id, { limit, beforeId });
  const messages = new Map([...stored, ...givenMessages].map((message) => [message.id, message]));
  replaces?.forEach((replaced) => messages.delete(replaced.id));
  return selectMessagesForReply([...messages.values()], questionId).slice(-limit);
}

/**
 * Returns the messages that a reply may refer to, oldest first. Leaves out the messages that the
 * user has sent after the message to answer (`questionId`), because they get separate replies.
 */
function selectMessagesForReply(messages: LocalMessage[], questionId?: string): LocalMessage[] {
  const question = messages.find(({ id }) => id === questionId);
  const askedAt = question?.createdAt || Infinity;
  return messages
    .filter((message) => !isAwaitingModeration(message))
    .filter(({ role, createdAt }) => role !== 'user' || createdAt <= askedAt)
    .sort((a, b) => a.createdAt - b.createdAt);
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
