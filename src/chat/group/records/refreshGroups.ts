import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { getGroupById, getGroups, groupsAtom, store } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { getGroupConversations, type GroupConversation } from './groupApi';
import { mergeGroupConversations } from './mergeGroupConversations';

/** Which groups there are, with the fields in which the server has the last word. */
const describeGroups = (): string =>
  JSON.stringify(
    getGroups().map(({ id, name, avatar, clearMessagesTs }) => [id, name, avatar, clearMessagesTs]),
  );

/**
 * Brings the groups in step with the server's list. An answer that may be older than what the user
 * has done meanwhile would drop a new group with its members, so the list is then read again.
 */
export async function refreshGroups(): Promise<GroupConversation[]> {
  const signal = getSessionSignal();
  for (;;) {
    const before = describeGroups();
    const { conversations } = await rejectIfAborted(signal, getGroupConversations());
    if (describeGroups() === before) {
      const groups = getGroups();
      store.set(groupsAtom, mergeGroupConversations(groups, conversations));
      // Nobody can read any more what is unread in a group that another device has dismissed.
      for (const { id } of groups) if (!getGroupById(id)) clearUnread(id);
      return conversations;
    }
  }
}
