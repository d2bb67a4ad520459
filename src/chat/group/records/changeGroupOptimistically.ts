import { updateOptimistically } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { changeGroup } from './changeGroup';

/**
 * Changes a group immediately, and reverts the change if the server refuses it. Rejects in that
 * case. Resolves to false if a newer change has replaced this one or the session has ended, and
 * otherwise to true.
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
