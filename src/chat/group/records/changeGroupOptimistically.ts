import { updateOptimistically } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { changeGroup } from './changeGroup';

/**
 * Changes a group immediately, and reverts the change if the server refuses it. Resolves or rejects
 * like `updateOptimistically`.
 */
export const changeGroupOptimistically = (
  groupId: string,
  changes: Partial<ChatGroup>,
  send: () => Promise<void>,
): Promise<boolean> =>
  updateOptimistically<ChatGroup>(`group ${groupId}`, changes, {
    read: () => getGroupById(groupId),
    show: (fields) => changeGroup(groupId, { ...fields, updatedAt: Date.now() }),
    send,
  });
