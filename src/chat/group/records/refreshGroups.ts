import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { atomStore, getGroupById, getGroups, groupsAtom } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { waitForGroupChangesInFlight } from './changeGroupOptimistically';
import { getGroupConversations, type GroupConversation } from './groupApi';
import { getFieldsThatServerOverwrites, mergeGroupConversations } from './mergeGroupConversations';

/**
 * Replaces the groups on this device with the server's list. Rejects if the request fails or the
 * user signs out.
 */
export async function refreshGroups(): Promise<GroupConversation[]> {
  const conversations = await fetchConversations();
  const groups = getGroups();
  atomStore.set(groupsAtom, mergeGroupConversations(groups, conversations));
  // Clear the unread counts of groups that were deleted on another device.
  const dismissed = groups.filter(({ id }) => !getGroupById(id));
  dismissed.forEach(({ id }) => clearUnread(id));
  return conversations;
}

/** Fetches the list again if a group changes during the request, since the list may be stale. */
async function fetchConversations(): Promise<GroupConversation[]> {
  const signal = getSessionSignal();
  await waitForGroupChangesInFlight();
  const fieldsBefore = serializeOverwrittenFields();
  const { conversations } = await rejectIfAborted(signal, getGroupConversations());
  const isStale = serializeOverwrittenFields() !== fieldsBefore;
  return isStale ? fetchConversations() : conversations;
}

const serializeOverwrittenFields = (): string =>
  JSON.stringify(getGroups().map(getFieldsThatServerOverwrites));
