import { getUserId } from '@/core/profile';
import { getContacts } from '@/core/state';
import { type Contact, OFFICIAL_ASSISTANT_ID } from '@/model';
import { defaultAssistant, mergeContactsWithRemotePriority } from '@/roles';

/** Returns the stored roles, unless they belong to another account. */
const getStoredContacts = (accountId: string): Contact[] =>
  accountId && getUserId() === accountId ? getContacts() : [];

const withFallbackAssistant = (contacts: Contact[]): Contact[] =>
  contacts.length > 0 ? contacts : [defaultAssistant];

/**
 * Whether a role was created on this device and is not on the server yet. Binding the chats uploads
 * it.
 */
const isNotUploaded = ({ id, serverId, cid }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !serverId && !cid;

/**
 * Merges the roles from the server with those on the device. Roles that the server's list lacks are
 * kept if they were never uploaded, or were added since the list was requested: `knownIds` has the
 * ids from before. If the server has no roles at all, those on the device are kept. With
 * `discardOrphans`, only the server's roles are kept.
 */
export function mergeSessionContacts(
  accountId: string,
  remote: Contact[],
  { discardOrphans, knownIds }: { discardOrphans: boolean; knownIds: ReadonlySet<string> },
): Contact[] {
  const local = getStoredContacts(accountId);
  if (remote.length === 0 && !discardOrphans) return withFallbackAssistant(local);
  const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
  if (discardOrphans) return merged;
  const mergedIds = new Set(merged.map(({ id }) => id));
  const isMissingOnServer = (role: Contact) => isNotUploaded(role) || !knownIds.has(role.id);
  return [...merged, ...local.filter((role) => isMissingOnServer(role) && !mergedIds.has(role.id))];
}
