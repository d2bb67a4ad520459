import { updateOptimistically, type OptimisticUpdateResult } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { updateGroup } from './updateGroup';

/**
 * Changes a group immediately, and reverts the change if the server refuses it. Rejects in that
 * case.
 */
export const changeGroupOptimistically = (
  groupId: string,
  changes: Partial<ChatGroup>,
  send: () => Promise<void>,
): Promise<OptimisticUpdateResult> =>
  updateOptimistically<ChatGroup>(`group ${groupId}`, changes, {
    read: () => getGroupById(groupId),
    show: (fields) => updateGroup(groupId, { ...fields, updatedAt: Date.now() }),
    send,
  });
