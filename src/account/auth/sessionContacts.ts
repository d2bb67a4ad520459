import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import { type Contact, OFFICIAL_ASSISTANT_ID } from '@/model';
import { defaultAssistant, mergeContactsWithRemotePriority } from '@/roles';

/** Returns the stored roles (AI characters), unless they belong to another account. */
const getStoredContacts = (accountId: string): Contact[] =>
  accountId && getUserId() === accountId ? getContacts() : [];

const addAssistantIfEmpty = (contacts: Contact[]): Contact[] =>
  contacts.length > 0 ? contacts : [defaultAssistant];

/**
 * Whether a role was created on this device and is not on the server yet. Such a role is uploaded
 * when its chat is linked to a conversation on the server.
 */
const isAwaitingUpload = ({ id, serverId, cid }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !serverId && !cid;

/**
 * Merges the roles from the server with the roles on the device. Removes roles that were deleted on
 * the server. Keeps new roles that the server does not have yet, unless `discardOrphans` is set. A
 * role is new if it was never uploaded, or if its id is not in `knownIds`, the ids from before the
 * request.
 */
export function mergeAccountContacts(
  accountId: string,
  remote: Contact[],
  { discardOrphans, knownIds }: { discardOrphans: boolean; knownIds: ReadonlySet<string> },
): Contact[] {
  const local = getStoredContacts(accountId);
  // If the server has no roles at all, keep all roles on the device.
  if (remote.length === 0 && !discardOrphans) return addAssistantIfEmpty(local);
  const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
  if (discardOrphans) return merged;
  const mergedIds = new Set(merged.map(({ id }) => id));
  const isMissingOnServer = (role: Contact) => isAwaitingUpload(role) || !knownIds.has(role.id);
  return [...merged, ...local.filter((role) => isMissingOnServer(role) && !mergedIds.has(role.id))];
}
