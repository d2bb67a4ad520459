import { logger } from '@/core/diagnostics';
import type { Contact, LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { normalizeInterruptedImageUploads } from '../interruptedUploads';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import { isUnchecked } from '../delivery/isUnchecked';
import type { GenerateOptions } from '../types';

async function readStored(
  chatId: string,
  options: { limit: number; beforeId?: string },
): Promise<LocalMessage[]> {
  if (!shouldUseDatabase(chatId)) return [];
  try {
    const stored = await MessageRepository.getMessages(chatId, options);
    return normalizeInterruptedImageUploads(stored).updatedMessages;
  } catch (error) {
    // The role still knows what the chat shows.
    logger.error('Failed to read the messages of a chat:', error);
    return [];
  }
}

/**
 * The newest messages of a chat, as many as its role receives. An open chat may show only a page
 * of them, and not even the newest one; what it shows goes before what is stored.
 */
export async function readWindow(
  { id, memoryCount }: Contact,
  shown: readonly LocalMessage[],
  { allMsgs, newMsgs = [], replaces, questionId }: GenerateOptions,
): Promise<LocalMessage[]> {
  const limit = memoryCount || DEFAULT_MEMORY_COUNT;
  const given = allMsgs ?? [...shown, ...newMsgs];
  // An answer that is given anew knows nothing of what came after its question.
  const question = replaces && given.at(-1);
  const stored = await readStored(id, { limit, beforeId: question?.id });
  const messages = new Map([...stored, ...given].map((message) => [message.id, message]));
  replaces?.forEach((replaced) => messages.delete(replaced.id));
  // What the user has said since has an answer of its own, and would be answered twice.
  const askedAt = (questionId && messages.get(questionId)?.createdAt) || Infinity;
  return [...messages.values()]
    .filter((message) => !isUnchecked(message))
    .filter(({ role, createdAt }) => role !== 'user' || createdAt <= askedAt)
    .sort((a, b) => a.createdAt - b.createdAt)
    .slice(-limit);
}
