import { logger } from '@/core/diagnostics';
import { appendGroupMemories, syncGroupMemoriesToContacts, type GroupMemory } from '../memories';
import { updateGroup } from '../records/updateGroup';

/**
 * Saves a reply's memories in the group and in its roles, which can use them in 1:1 chats. Also
 * counts the reply: the app uses the count to request memories only with every few replies.
 */
export function countReplyAndSaveMemories(groupId: string, memories: GroupMemory[]): void {
  updateGroup(groupId, ({ interactionCount = 0 }) => ({
    interactionCount: interactionCount + 1,
  }));
  if (memories.length === 0) return;
  appendGroupMemories(
    groupId,
    memories.map(({ content }) => content),
  );
  syncGroupMemoriesToContacts(memories).catch((error: unknown) =>
    logger.warning('[group] sync contact memories failed', error),
  );
}
