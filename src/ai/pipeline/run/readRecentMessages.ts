import type { Contact, LocalMessage } from '@/model';
import { DEFAULT_MEMORY_COUNT } from '../delivery/chatConstants';
import { isAwaitingModeration } from '../delivery/isAwaitingModeration';
import { removeDuplicateMessages } from '../messageUtils';
import type { GenerateOptions } from '../types';
import { readStoredMessages } from './readStoredMessages';

/**
 * Returns the latest messages for the prompt, oldest first. `memoryCount` limits their number. Also
 * reads the database, because an open chat may show only old messages. Never rejects.
 */
export async function readRecentMessages(
  { id, memoryCount }: Contact,
  shownMessages: readonly LocalMessage[],
  { questionId, replaces }: Pick<GenerateOptions, 'questionId' | 'replaces'>,
): Promise<LocalMessage[]> {
  const limit = memoryCount || DEFAULT_MEMORY_COUNT;
  // If the new reply replaces an earlier reply, read the messages before the user's question. The
  // newest messages could all be later than the question.
  const beforeId = replaces ? questionId : undefined;
  const storedMessages = await readStoredMessages(id, { limit, beforeId });
  // Prefer the shown copy of a message, which may be newer.
  const messages = removeDuplicateMessages([...storedMessages, ...shownMessages]);

  const questionTime = messages.find((message) => message.id === questionId)?.createdAt ?? Infinity;
  // A replaced reply can have the same time as the question, so recognise it by its id.
  const replacedIds = new Set(replaces?.map((message) => message.id));
  return messages
    .filter((message) => {
      if (isAwaitingModeration(message) || replacedIds.has(message.id)) return false;
      if (message.createdAt <= questionTime) return true;
      // Later messages of the user get their own replies. If the new reply replaces an earlier
      // reply, also leave out what the role has written later.
      return message.role !== 'user' && !replaces;
    })
    .sort((a, b) => a.createdAt - b.createdAt)
    .slice(-limit);
}
