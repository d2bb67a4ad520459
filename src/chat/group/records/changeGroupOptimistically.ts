import {
  updateOptimistically,
  waitForChangesInFlight,
  type OptimisticUpdateResult,
} from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { updateGroup } from './updateGroup';

const RECORD_PREFIX = 'group ';

/**
 * Changes a group immediately, and reverts the change if the server refuses it. Rejects in that
 * case.
 */
export const changeGroupOptimistically = (
  groupId: string,
  changes: Partial<ChatGroup>,
  send: () => Promise<void>,
): Promise<OptimisticUpdateResult> =>
  updateOptimistically<ChatGroup>(`${RECORD_PREFIX}${groupId}`, changes, {
    read: () => getGroupById(groupId),
    show: (fields) => updateGroup(groupId, { ...fields, updatedAt: Date.now() }),
    send,
  });

/** Waits until the server has received all changes of groups. Rejects if the user signs out. */
export const waitForGroupChangesInFlight = (): Promise<void> =>
  waitForChangesInFlight(RECORD_PREFIX);
