import { getSessionSignal, rejectIfAborted, waitForChangesInFlight } from '@/core/events';
import { atomStore, getGroupById, getGroups, groupsAtom } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { getGroupConversations, type GroupConversation } from './groupApi';
import { mergeGroupConversations } from './mergeGroupConversations';

/**
 * Returns a string with all fields that a refresh overwrites. If the string changes during the
 * request, the groups have changed on this device, so the response is stale.
 */
const getGroupsFingerprint = (): string =>
  JSON.stringify(
    getGroups().map(({ id, name, avatar, clearMessagesTs }) => [id, name, avatar, clearMessagesTs]),
  );

/**
 * Replaces the groups on this device with the server's list. If a group changes during the request,
 * the response may be stale, so the list is fetched again. Rejects if the request fails or the user
 * signs out.
 */
export async function refreshGroups(): Promise<GroupConversation[]> {
  const signal = getSessionSignal();
  while (true) {
    // Wait for the changes that `changeGroupOptimistically` is sending as `group ${groupId}`.
    // Otherwise, the response could contain old values.
    await waitForChangesInFlight('group ');
    const before = getGroupsFingerprint();
    const { conversations } = await rejectIfAborted(signal, getGroupConversations());
    const isStale = getGroupsFingerprint() !== before;
    if (isStale) continue;

    const groups = getGroups();
    atomStore.set(groupsAtom, mergeGroupConversations(groups, conversations));
    // Clear the unread counts of groups that were deleted on another device.
    const dismissed = groups.filter(({ id }) => !getGroupById(id));
    dismissed.forEach(({ id }) => clearUnread(id));
    return conversations;
  }
}
