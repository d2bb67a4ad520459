import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getContacts, setContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { createContact } from './botApi';
import { convertContactToServer } from './convertToServer';
import { getAllRemoteContacts } from './fetchServerRoles';
import { mergeContactsWithRemotePriority } from './mergeContacts';

/**
 * Whether the role was never created on the server. Such a role must stay on the device, although
 * the server's list lacks it.
 */
const isOnlyOnDevice = ({ id, cid, serverId }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !cid && !serverId;

/**
 * Updates the roles on the device from the server, and removes roles that were deleted on the
 * server. Never rejects: a failure is only logged.
 */
export async function mergeServerRoles(signal: AbortSignal): Promise<void> {
  const roleIdsBefore = new Set(getContacts().map(({ id }) => id));
  try {
    const remote = await getAllRemoteContacts(true, WITHOUT_ERROR_TOASTS);
    // Ignore an empty list, because it may be a fault of the server, and would delete all roles on
    // the device.
    if (signal.aborted || remote.length === 0) return;
    const remoteIds = new Set(remote.map(({ id }) => id));
    const shouldKeep = (contact: Contact) =>
      remoteIds.has(contact.id) ||
      contact.id === OFFICIAL_ASSISTANT_ID ||
      isOnlyOnDevice(contact) ||
      // Keep roles that were added during the request, because the response may not contain them.
      !roleIdsBefore.has(contact.id);
    const merged = mergeContactsWithRemotePriority(getContacts(), remote);
    setContacts(() => merged.filter(shouldKeep));
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to merge the roles from the server:', error);
  }
}

/**
 * Creates those roles on the server that exist only on this device. Afterwards, merges the server's
 * roles to store their new ids. Never rejects: the next call tries again to create the missing
 * roles.
 */
export async function createMissingBots(signal: AbortSignal): Promise<void> {
  const missing = getContacts().filter(isOnlyOnDevice);
  if (missing.length === 0) return;
  const createBot = async (contact: Contact): Promise<void> => {
    logger.log('create contact', contact.id);
    try {
      await createContact(convertContactToServer(contact), WITHOUT_ERROR_TOASTS);
    } catch (error) {
      logger.log('failed to create contact', contact.id, error);
    }
  };
  await Promise.all(missing.map(createBot));
  if (!signal.aborted) await mergeServerRoles(signal);
}
