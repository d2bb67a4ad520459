import { getSessionSignal, updateOptimistically } from '@/core/events';
import { getGroupById } from '@/core/state';
import type { ChatGroup } from '@/model';
import { updateGroup } from './updateGroup';

/**
 * How a change of a group has ended:
 * - "saved": the server has accepted the change.
 * - "superseded": a newer change of the same fields has replaced it.
 * - "ended": the user has signed out meanwhile.
 */
type GroupChangeResult = 'saved' | 'superseded' | 'ended';

/**
 * Changes a group immediately, and reverts the change if the server refuses it. Rejects in that
 * case.
 */
export async function changeGroupOptimistically(
  groupId: string,
  changes: Partial<ChatGroup>,
  send: () => Promise<void>,
): Promise<GroupChangeResult> {
  const signal = getSessionSignal();
  const isSaved = await updateOptimistically<ChatGroup>(`group ${groupId}`, changes, {
    read: () => getGroupById(groupId),
    show: (fields) => updateGroup(groupId, { ...fields, updatedAt: Date.now() }),
    send,
  });
  if (isSaved) return 'saved';
  return signal.aborted ? 'ended' : 'superseded';
}
