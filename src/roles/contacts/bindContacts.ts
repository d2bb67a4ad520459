import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { appEvents, EVENTS } from '@/core/events';
import {
  getBindCidReadyEmitted,
  getContacts,
  setBindCidReadyEmitted,
  setContacts,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { batchImportMessages } from '@/store/sync';
import { BACKGROUND_REQUEST_OPTIONS } from './backgroundRequest';
import { createContact } from './botApi';
import { convertContactToServer } from './convertToServer';
import { mergeContactsWithRemotePriority } from './mergeContacts';
import { getAllRemoteContacts } from './serverContacts';

/**
 * Whether the role exists only on this device. The server's list then lacks the role because it was
 * never created there, not because it was deleted.
 */
const isOnlyOnDevice = ({ id, cid, serverId }: Contact): boolean =>
  id !== OFFICIAL_ASSISTANT_ID && !cid && !serverId;

async function fetchAndMergeContacts(signal: AbortSignal, errorMessage: string): Promise<void> {
  const roleIdsBefore = new Set(getContacts().map(({ id }) => id));
  // Keep roles that were added during the request, because the response may not contain them.
  const mayBeMissingOnServer = (contact: Contact) =>
    isOnlyOnDevice(contact) || !roleIdsBefore.has(contact.id);
  try {
    const remote = await getAllRemoteContacts(true, WITHOUT_ERROR_TOASTS);
    if (signal.aborted || remote.length === 0) return;
    const local = getContacts();
    const merged = mergeContactsWithRemotePriority(local, remote, { keepOrphanLocal: false });
    const mergedIds = new Set([...remote, ...merged].map(({ id }) => id));
    const rolesMissingOnServer = local.filter(
      (contact) => mayBeMissingOnServer(contact) && !mergedIds.has(contact.id),
    );
    setContacts(() => [...merged, ...rolesMissingOnServer]);
  } catch (error) {
    if (!signal.aborted) logger.error(errorMessage, error);
  }
}

/**
 * Updates the roles on the device from the server, and removes roles that were deleted on the
 * server. Never rejects: a failure is only logged.
 */
export const mergeServerContacts = (signal: AbortSignal): Promise<void> =>
  fetchAndMergeContacts(signal, 'Failed to get remote contacts:');

/**
 * Finds the roles that exist only on this device, and creates them on the server. Never rejects:
 * the next call retries the roles that have failed.
 */
export async function createMissingBots(signal: AbortSignal): Promise<void> {
  const missing = getContacts().filter(isOnlyOnDevice);
  if (missing.length === 0) return;
  await Promise.allSettled(
    missing.map((contact) => {
      logger.log('create contact', contact.id);
      return createContact(convertContactToServer(contact), WITHOUT_ERROR_TOASTS);
    }),
  );
  if (!signal.aborted) await fetchAndMergeContacts(signal, 'Failed to create contacts:');
}

/**
 * Whether the id of the role's conversation is still unknown on this device. Every role on the
 * server has a conversation.
 */
export const lacksConversationId = ({ cid, serverId }: Contact): boolean => !cid && !!serverId;

/**
 * Fetches the ids of all conversations and stores them in the roles. Resolves to true if at least
 * one role has received an id. Rejects if the request fails.
 */
async function fetchConversationIds(signal: AbortSignal): Promise<boolean> {
  const { results } = await batchImportMessages(BACKGROUND_REQUEST_OPTIONS);
  if (signal.aborted) return false;
  const cids = new Map(results?.map(({ botId, cid }) => [botId, cid]));
  const canStoreId = (contact: Contact) =>
    lacksConversationId(contact) && cids.has(contact.serverId!);
  if (!getContacts().some(canStoreId)) return false;
  setContacts((contacts) =>
    contacts.map((contact) =>
      canStoreId(contact) ? { ...contact, cid: cids.get(contact.serverId!) } : contact,
    ),
  );
  return true;
}

/**
 * Stores the id of each role's conversation in the role. Emits `BIND_CID_READY` after the first
 * attempt, even if it fails, and after each later attempt that finds an id. Never rejects.
 */
export async function storeConversationIds(signal: AbortSignal): Promise<void> {
  const isFirstAttempt = !getBindCidReadyEmitted();
  if (!isFirstAttempt && !getContacts().some(lacksConversationId)) return;
  let hasNewConversationId = false;
  try {
    hasNewConversationId = await fetchConversationIds(signal);
  } catch (error) {
    if (!signal.aborted) logger.error('Failed to bind contact cid:', error);
  }
  if (signal.aborted || !(isFirstAttempt || hasNewConversationId)) return;
  setBindCidReadyEmitted(true);
  appEvents.emit(EVENTS.BIND_CID_READY);
}
