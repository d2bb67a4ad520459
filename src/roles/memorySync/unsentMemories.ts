import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { BACKGROUND_REQUEST_OPTIONS } from '../contacts/backgroundRequest';
import { getDeletedMemoryIds } from './deletedMemories';
import { isContactMemorySyncPaused } from './memorySyncPause';
import { sendMemoryChanges, type MemoryChanges } from './sendMemoryChanges';
import { getCurrentMemoryList } from './storeMemoryList';
import { getMemorySyncProgress } from './syncProgress';

/** Whether the server lacks the memory or its latest text. */
export const isUnsentMemory = ({
  id,
  clientMemoryId,
  pendingUpdate,
  syncFailedReason,
}: MemoryItem) => !!clientMemoryId && (!!pendingUpdate || (!id && !syncFailedReason));

/** Returns the changes of a role's memories that have not been sent to the server yet. */
function getUnsentChanges(role: Contact): MemoryChanges {
  const { cid = '' } = role;
  // During the one-time upload of older memories, send only changes whose own request has failed.
  // The upload sends all other changes.
  const isUploading = getMemorySyncProgress().status !== 'done';
  const unsent = getCurrentMemoryList(role).filter(
    (item) => isUnsentMemory(item) && (!!item.pendingUpdate || !isUploading),
  );
  return {
    newMemories: unsent.filter(({ id }) => !id),
    updatedMemories: unsent.filter(({ id }) => id),
    deletedMemories: getDeletedMemoryIds(cid).map((clientMemoryId) => ({
      clientMemoryId,
      content: '',
    })),
  };
}

/** Whether the role has unsent changes and a conversation on the server. */
export const hasUnsentMemories = (role: Contact): boolean =>
  !!role.cid &&
  !!role.serverId &&
  Object.values(getUnsentChanges(role)).some(({ length }) => length > 0);

/** Reads the role again, because its memories may have changed in the meantime. */
const getCurrentRole = (role: Contact): Contact =>
  getContacts().find(({ id }) => id === role.id) ?? role;

export async function sendUnsentChanges(role: Contact): Promise<void> {
  await sendMemoryChanges(
    role,
    () => getUnsentChanges(getCurrentRole(role)),
    BACKGROUND_REQUEST_OPTIONS,
  );
}

/**
 * Retries to send changes whose earlier requests have failed. Resolves to true if there were such
 * changes.
 */
export async function sendUnsentMemories(role: Contact): Promise<boolean> {
  if (isContactMemorySyncPaused() || !hasUnsentMemories(role)) return false;
  await sendUnsentChanges(role);
  return true;
}

export async function sendAllUnsentMemories(signal: AbortSignal): Promise<void> {
  for (const role of getContacts()) {
    if (signal.aborted) return;
    await sendUnsentMemories(role);
  }
}
