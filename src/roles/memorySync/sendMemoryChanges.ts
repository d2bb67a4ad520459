import type { ApiRequestOptions } from '@/core/api';
import { AbortedError, getSessionSignal, sendAfterEarlierRequestsForRecord } from '@/core/events';
import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import {
  sendMemoryChangesInOrder,
  type MemoryChanges,
  type MemorySendResult,
  type UploadedMemoriesByLocalMemoryId,
} from './sendMemoryChangesInOrder';
import { getRoleMemories, storeRoleMemories } from './storeRoleMemories';

/**
 * Updates a list with the memories that the server has accepted. Keeps texts that the user has
 * changed during the request.
 */
export const updateMemoriesAcceptedByServer = (
  list: readonly MemoryItem[],
  acceptedMemories: UploadedMemoriesByLocalMemoryId,
): MemoryItem[] =>
  list.map((item) => {
    const accepted = item.clientMemoryId && acceptedMemories.get(item.clientMemoryId);
    if (!accepted) return item;
    if (item.content === accepted.content) return accepted;
    // The user has edited the text during the request, so it must be sent again.
    return { ...accepted, content: item.content, pendingUpdate: true };
  });

/**
 * Returns the result for a role that has no conversation on the server yet. Nothing can be sent, so
 * all changes count as failed.
 */
const createFailedSendResult = ({
  newMemories,
  updatedMemories,
  deletedMemories,
}: MemoryChanges): MemorySendResult => ({
  acceptedMemories: new Map(),
  undeleted: deletedMemories,
  failureCount: newMemories.length + updatedMemories.length + deletedMemories.length,
});

/**
 * Sends changes of a role's memories to the server, and stores the response. Calls run one after
 * another, so that an older text cannot replace a newer one. `getChanges` is therefore called only
 * after all earlier calls have ended.
 *
 * Resolves to undefined if the user has signed out or the role was deleted.
 */
export function sendMemoryChanges(
  roleId: string,
  getChanges: (role: Contact) => MemoryChanges,
  options?: ApiRequestOptions,
): Promise<MemorySendResult | undefined> {
  const signal = getSessionSignal();
  const findRole = () =>
    signal.aborted ? undefined : getContacts().find(({ id }) => id === roleId);

  async function sendAndStore(): Promise<MemorySendResult | undefined> {
    const role = findRole();
    if (!role) return undefined;
    const { cid, serverId: memberId } = role;
    const changes = getChanges(role);
    if (!cid) return createFailedSendResult(changes);
    const target = { cid, memberId, options, shouldStop: () => !findRole() };
    const result = await sendMemoryChangesInOrder(target, changes);

    // Read the role and its memories again, because they may have changed during the requests.
    const currentRole = findRole();
    if (!currentRole) return undefined;
    if (result.acceptedMemories.size > 0) {
      const list = getRoleMemories(currentRole);
      storeRoleMemories(currentRole, updateMemoriesAcceptedByServer(list, result.acceptedMemories));
    }
    return result;
  }

  return sendAfterEarlierRequestsForRecord('memories', sendAndStore).catch((error: unknown) => {
    // `sendAfterEarlierRequestsForRecord` rejects with an `AbortedError` if the session has ended before the changes
    // could be sent. This is not a failure.
    if (error instanceof AbortedError) return undefined;
    throw error;
  });
}
