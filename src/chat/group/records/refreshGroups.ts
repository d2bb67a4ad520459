import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getGroupById, getGroups, groupsAtom, store } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { getGroupConversations, type GroupConversation } from './groupApi';
import { mergeGroupConversations } from './mergeGroupConversations';

/** Describes the groups with the fields that a refresh overwrites, to detect changes. */
const getGroupsFingerprint = (): string =>
  JSON.stringify(
    getGroups().map(({ id, name, avatar, clearMessagesTs }) => [id, name, avatar, clearMessagesTs]),
  );

/**
 * Replaces the groups on this device by the server's list. If the user changes a group during the
 * request, the response may be stale, so fetches the list again.
 */
export async function refreshGroups(): Promise<GroupConversation[]> {
  const signal = getSessionSignal();
  while (true) {
    const before = getGroupsFingerprint();
    const { conversations } = await rejectIfAborted(signal, getGroupConversations());
    const isStale = getGroupsFingerprint() !== before;
    if (isStale) continue;

    const groups = getGroups();
    store.set(groupsAtom, mergeGroupConversations(groups, conversations));
    // Groups that another device has dismissed are gone now, and must not count as unread.
    const dismissed = groups.filter(({ id }) => !getGroupById(id));
    dismissed.forEach(({ id }) => clearUnread(id));
    return conversations;
  }
}
