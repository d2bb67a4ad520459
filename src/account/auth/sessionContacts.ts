import { appEvents, EVENTS } from '@/core/events';
import { getUserId } from '@/core/profile';
import { atomStore, contactsAtom, getContacts } from '@/core/state';
import { cacheContactsAvatars } from '@/core/widget';
import type { Contact } from '@/model';
import { defaultAssistant, getAllRemoteContacts, mergeContactsWithRemotePriority } from '@/roles';
import { batchFixContactsIds } from '../afterSignIn/contactIds';

/** Returns the stored roles (AI characters), unless they belong to another account. */
const getStoredContacts = (accountId: string): Contact[] =>
  getUserId() === accountId ? getContacts() : [];

/** Whether the role is on the server, as far as this device knows. */
const isOnServer = ({ serverId, cid }: Contact): boolean => !!serverId || !!cid;

const getIds = (roles: Contact[]): Set<string> => new Set(roles.map(({ id }) => id));

/**
 * Merges the server's roles into the roles on the device. Keeps roles that were never on the
 * server, because they may not be uploaded yet.
 */
function mergeAndKeepUnuploadedRoles(
  local: Contact[],
  remote: Contact[],
  idsOnServerBefore: ReadonlySet<string>,
): Contact[] {
  // If the server returns no roles, keep the roles on this device. An empty list does not prove
  // that the user has deleted all roles.
  if (remote.length === 0) return local.length > 0 ? local : [defaultAssistant];
  const remoteIds = getIds(remote);
  const isDeletedOnServer = ({ id }: Contact) => idsOnServerBefore.has(id) && !remoteIds.has(id);
  return mergeContactsWithRemotePriority(
    local.filter((role) => !isDeletedOnServer(role)),
    remote,
  );
}

/**
 * Fetches the user's roles and stores them on the device. `discardOrphans` deletes the roles that
 * exist only on this device, even if the server returns no roles. Changes nothing if `signal` is
 * aborted during the request.
 */
export async function updateContactsFromServer(
  accountId: string,
  { discardOrphans, signal }: { discardOrphans: boolean; signal: AbortSignal },
): Promise<void> {
  // Read this before the request. A role that is uploaded during the request may not be in the
  // response, although it is on the server.
  const idsOnServerBefore = getIds(getContacts().filter(isOnServer));
  const remote = await getAllRemoteContacts();
  if (signal.aborted) return;
  const local = getStoredContacts(accountId);
  const merged = discardOrphans
    ? mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false })
    : mergeAndKeepUnuploadedRoles(local, remote, idsOnServerBefore);
  const contacts = batchFixContactsIds(merged, accountId);
  cacheContactsAvatars(contacts);
  atomStore.set(contactsAtom, contacts);
  appEvents.emit(EVENTS.CONTACTS_INITIALIZED);
}
