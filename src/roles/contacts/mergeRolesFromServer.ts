import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getContacts, setContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { createContact } from './botApi';
import { convertContactToServer } from './convertContactToBot';
import { getAllRemoteContacts } from './fetchServerRoles';
import { mergeContactsWithRemotePriority } from './mergeContacts';

/**
 * Whether the role was never created on the server. Such a role must stay on the device, although
 * the server's list lacks it.
 */
const isOnlyOnDevice = ({ id, cid, serverId }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !cid && !serverId;

interface RoleIdsForServerMerge {
  /** The ids of the roles in the server's list. */
  remoteIds: ReadonlySet<string>;
  /**
   * The ids of the roles that were on the device when the server's list was requested. Roles that
   * were added later may be missing in that list, but must be kept.
   */
  localIdsBeforeServerFetch: ReadonlySet<string>;
}

/** Whether to keep a role on the device. Only roles that were deleted on the server are removed. */
const shouldKeepRoleAfterServerMerge = (
  role: Contact,
  { remoteIds, localIdsBeforeServerFetch }: RoleIdsForServerMerge,
): boolean =>
  remoteIds.has(role.id) ||
  role.id === OFFICIAL_ASSISTANT_ID ||
  isOnlyOnDevice(role) ||
  // The role was added during the request, so the server's list may not contain it.
  !localIdsBeforeServerFetch.has(role.id);

/**
 * Updates the roles on the device from the server, and removes roles that were deleted on the
 * server. Never rejects: a failure is only logged.
 */
export async function mergeRolesFromServer(signal: AbortSignal): Promise<void> {
  const idsBeforeRequest = new Set(getContacts().map(({ id }) => id));
  const withDeleted = true;
  try {
    const remote = await getAllRemoteContacts(withDeleted, WITHOUT_ERROR_TOASTS);
    // Ignore an empty list, because it may be a fault of the server, and would delete all roles on
    // the device.
    if (signal.aborted || remote.length === 0) return;
    const remoteIds = new Set(remote.map(({ id }) => id));
    const merged = mergeContactsWithRemotePriority(getContacts(), remote);
    setContacts(() =>
      merged.filter((role) =>
        shouldKeepRoleAfterServerMerge(role, {
          remoteIds,
          localIdsBeforeServerFetch: idsBeforeRequest,
        }),
      ),
    );
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to merge the roles from the server:', error);
  }
}

/**
 * Creates those roles on the server that exist only on this device. Afterwards, merges the server's
 * roles to store their new ids. Never rejects: the next call tries again to create the missing
 * roles.
 */
export async function uploadRolesMissingOnServer(signal: AbortSignal): Promise<void> {
  const missing = getContacts().filter(isOnlyOnDevice);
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
