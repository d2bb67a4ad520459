import { appEvents, EVENTS } from '@/core/events';
import { getUserId } from '@/core/profile';
import { atomStore, contactsAtom, getContacts } from '@/core/state';
import { cacheContactsAvatars } from '@/core/widget';
import type { Contact } from '@/model';
import { defaultAssistant, getAllRemoteContacts, mergeContactsWithRemotePriority } from '@/roles';
import { batchFixContactsIds } from '../afterSignIn/contactIds';

/** Returns the stored roles (AI characters), unless they belong to another account. */
const getStoredContacts = (accountId: string): Contact[] =>
  accountId && getUserId() === accountId ? getContacts() : [];

/**
 * Whether a role was created on this device and is not on the server yet. Such a role is uploaded
 * when its chat is linked to a conversation on the server.
 */
const isAwaitingUpload = ({ serverId, cid }: Contact): boolean => !serverId && !cid;

interface MergeContactsOptions {
  /** Whether to delete orphans: roles that exist on this device, but not on the server. */
  discardOrphans: boolean;
  /**
   * The ids of the roles on this device when the server's roles were requested. Any other role was
   * created during the request, so it is kept although the response lacks it.
   */
  idsBeforeRequest: ReadonlySet<string>;
}

/**
 * Merges the roles from the server with the roles on the device. Removes roles that were deleted on
 * the server. Keeps new roles that the server does not have yet, unless `discardOrphans` is set.
 */
function mergeAccountContacts(
  local: Contact[],
  remote: Contact[],
  { discardOrphans, idsBeforeRequest }: MergeContactsOptions,
): Contact[] {
  // If the server returns no roles, keep the roles on this device. An empty list does not prove
  // that the user has deleted all roles.
  if (remote.length === 0 && !discardOrphans) return local.length > 0 ? local : [defaultAssistant];

  // Despite the option's name, this keeps the official assistant, which is never on the server.
  const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
  if (discardOrphans) return merged;

  const mergedIds = new Set(merged.map(({ id }) => id));
  const isNewRole = (role: Contact) => isAwaitingUpload(role) || !idsBeforeRequest.has(role.id);
  const newRoles = local.filter((role) => !mergedIds.has(role.id) && isNewRole(role));
  return [...merged, ...newRoles];
}

/**
 * Fetches the user's roles and stores them on the device. `discardOrphans` deletes the roles that
 * exist only on this device. Changes nothing if `signal` is aborted during the request.
 */
export async function updateContactsFromServer(
  accountId: string,
  { discardOrphans, signal }: { discardOrphans: boolean; signal: AbortSignal },
): Promise<void> {
  const idsBeforeRequest = new Set(getContacts().map(({ id }) => id));
  // `getAllRemoteContacts` omits roles that the user deletes on this device during the request.
  const remote = await getAllRemoteContacts();
  if (signal.aborted) return;
  const local = getStoredContacts(accountId);
  const contacts = mergeAccountContacts(local, remote, { discardOrphans, idsBeforeRequest });
  cacheContactsAvatars(contacts);
  atomStore.set(contactsAtom, batchFixContactsIds(contacts, accountId));
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
}
