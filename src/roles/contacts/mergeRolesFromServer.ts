import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getContacts, setContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { createContact } from './botApi';
import { convertContactToServer } from './convertContactToBot';
import { getAllRemoteContacts } from './fetchServerRoles';
import { mergeContactsWithRemotePriority } from './mergeContacts';

/** Whether the role was created on the server, as far as this device knows. */
const isOnServer = ({ cid, serverId }: Contact): boolean => !!cid || !!serverId;

/**
 * Updates the roles on this device, and removes roles that were deleted on the server. The server
 * marks such a role as deleted, or no longer lists the role. Never rejects.
 */
export async function mergeRolesFromServer(signal: AbortSignal): Promise<void> {
  // Remove only roles that were on the server before the request. The response may lack a role that
  // is created there in the meantime.
  const idsOnServerBefore = new Set(
    getContacts()
      .filter(isOnServer)
      .map(({ id }) => id),
  );
  // Also fetch the roles that are marked as deleted, because the merge removes them from the device.
  const withDeleted = true;
  try {
    // `getAllRemoteContacts` omits the roles that were deleted and the fields that were changed on
    // this device during the request, so the merge below does not undo these changes.
    const remote = await getAllRemoteContacts(withDeleted, WITHOUT_ERROR_TOASTS);
    // Ignore an empty list, because it may be caused by a server error. Otherwise, the code below
    // would delete all roles from this device that were already uploaded.
    if (signal.aborted || remote.length === 0) return;
    const remoteIds = new Set(remote.map(({ id }) => id));
    const isNoLongerListed = ({ id }: Contact): boolean =>
      idsOnServerBefore.has(id) && !remoteIds.has(id);
    const merged = mergeContactsWithRemotePriority(getContacts(), remote);
    setContacts(() => merged.filter((role) => !isNoLongerListed(role)));
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to merge the roles from the server:', error);
  }
}

/**
 * Uploads the roles that exist only on this device. Takes their server ids from the server's list
 * of roles, because the response to an upload may be lost. Never rejects: the next call repeats
 * failed uploads.
 */
export async function uploadRolesMissingOnServer(signal: AbortSignal): Promise<void> {
  const missing = getContacts().filter(
    (role) => !isOnServer(role) && role.id !== OFFICIAL_ASSISTANT_ID,
  );
  if (missing.length === 0) return;
  const createBot = async (contact: Contact): Promise<void> => {
    try {
      await createContact(convertContactToServer(contact), WITHOUT_ERROR_TOASTS);
    } catch (error) {
      logger.error('Failed to create a role on the server:', contact.id, error);
    }
  };
  await Promise.all(missing.map(createBot));
  if (!signal.aborted) await mergeRolesFromServer(signal);
}
