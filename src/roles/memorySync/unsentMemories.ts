import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { BACKGROUND_REQUEST_OPTIONS } from '../contacts/backgroundRequest';
import { getDeletedMemoryIds } from './deletedMemories';
import { isContactMemorySyncPaused } from './memorySyncPause';
import { sendMemoryChanges, type MemoryChanges } from './sendMemoryChanges';
import { getCurrentMemoryList } from './storeMemoryList';
import { getMemorySyncProgress } from './syncProgress';
import { isSyncPendingItem } from './uploadConversation';

/**
 * Whether the server has not confirmed a change of the memory yet. The request is running or has
 * failed.
 */
const hasPendingUpdate = ({ clientMemoryId, pendingUpdate }: MemoryItem): boolean =>
  !!clientMemoryId && !!pendingUpdate;

/**
 * Whether the memory is new and can be created on the server, which requires a client id. Memories
 * from old versions of the app get a client id when the app uploads them for the first time.
 */
const isNewMemory = (item: MemoryItem): boolean => !!item.clientMemoryId && isSyncPendingItem(item);

/** Whether the server lacks the memory or its latest text. */
export const isUnsentMemory = (item: MemoryItem): boolean =>
  hasPendingUpdate(item) || isNewMemory(item);

/** Returns the changes of a role's memories that have not been sent to the server yet. */
function getUnsentChanges(role: Contact): MemoryChanges {
  const { cid = '' } = role;
  // Until the one-time upload of older memories is done, do not send new memories here, because the
  // upload sends them as well.
  const isUploadDone = getMemorySyncProgress().status === 'done';
  const unsent = getCurrentMemoryList(role).filter(
    isUploadDone ? isUnsentMemory : hasPendingUpdate,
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
const hasUnsentMemories = (role: Contact): boolean =>
  !!role.cid &&
  !!role.serverId &&
  Object.values(getUnsentChanges(role)).some(({ length }) => length > 0);

/**
 * Returns the current record of a role, whose memories may have changed since the caller read it.
 */
const readLatestRole = (role: Contact): Contact =>
  getContacts().find(({ id }) => id === role.id) ?? role;

/** Sends the unsent changes of a role's memories, even while the background sync is paused. */
async function sendUnsentChangesOfRole(role: Contact): Promise<void> {
  await sendMemoryChanges(
    role,
    () => getUnsentChanges(readLatestRole(role)),
    BACKGROUND_REQUEST_OPTIONS,
  );
}

/**
 * Sends all unsent changes of a role's memories, unless the background sync is paused. Resolves to
 * whether there were changes to send.
 */
export async function sendUnsentMemories(role: Contact): Promise<boolean> {
  if (isContactMemorySyncPaused() || !hasUnsentMemories(role)) return false;
  await sendUnsentChangesOfRole(role);
  return true;
}

/** Calls `sendUnsentMemories` for one role after another. */
export async function sendAllUnsentMemories(signal: AbortSignal): Promise<void> {
  for (const role of getContacts()) {
    if (signal.aborted) return;
    await sendUnsentMemories(role);
  }
}

export const hasAnyUnsentMemories = (): boolean => getContacts().some(hasUnsentMemories);

/**
 * Sends all unsent memories before a sign-out, while the background sync is paused. Stops if
 * another account has signed in. Failed memories stay unsent.
 */
export async function sendMemoriesBeforeSignOut(isSameAccount: () => boolean): Promise<void> {
  for (const role of getContacts().filter(hasUnsentMemories)) {
    if (!isSameAccount()) return;
    await sendUnsentChangesOfRole(role);
  }
}
