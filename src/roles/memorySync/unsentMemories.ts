import { getContacts } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { AUTO_RETRIED_REQUEST_OPTIONS } from '../contacts/autoRetriedRequest';
import { getDeletedMemoryIds } from './deletedMemories';
import { isContactMemorySyncPaused } from './memorySyncPause';
import { sendMemoryChanges, type MemoryChanges } from './sendMemoryChanges';
import { getRoleMemories } from './storeRoleMemories';
import { getMemorySyncProgress } from './syncProgress';

/** Whether the latest text of the memory must still be sent to the server. */
export function isUnsentMemory(memory: MemoryItem): boolean {
  // Requests need this id, but early app versions stored memories without it. `convertAllContacts`
  // adds the missing ids.
  if (!memory.clientMemoryId) return false;
  // If `id` is set, the server has the memory. If `syncFailedReason` is set, the server has refused
  // the memory.
  const isNew = !memory.id && !memory.syncFailedReason;
  return isNew || !!memory.pendingUpdate;
}

/** Returns the changes to a role's memories that must still be sent to the server. */
function getUnsentChanges(role: Contact): MemoryChanges {
  const unsent = getRoleMemories(role).filter(isUnsentMemory);
  // `performContactMemorySync` uploads the memories that early app versions have stored. Until this
  // upload is complete, send only later changes here, which are marked with `pendingUpdate`.
  const areOlderMemoriesUploaded = getMemorySyncProgress().status === 'done';
  const changed = unsent.filter(({ pendingUpdate }) => areOlderMemoriesUploaded || pendingUpdate);
  const deletedIds = role.cid ? getDeletedMemoryIds(role.cid) : [];
  return {
    newMemories: changed.filter(({ id }) => !id),
    updatedMemories: changed.filter(({ id }) => id),
    deletedMemories: deletedIds.map((clientMemoryId) => ({ clientMemoryId, content: '' })),
  };
}

/**
 * Whether the role has memories to send. Without a conversation on the server, memories cannot be
 * sent yet.
 */
const hasUnsentMemories = (role: Contact): boolean =>
  !!role.cid &&
  !!role.serverId &&
  Object.values(getUnsentChanges(role)).some(({ length }) => length > 0);

export const hasAnyUnsentMemories = (): boolean => getContacts().some(hasUnsentMemories);

interface SendMemoriesOptions {
  /** Whether to send the changes even while the background sync is paused. */
  ignoresPause?: boolean;
}

/**
 * Sends all unsent changes of a role's memories. Resolves to whether there were changes to send.
 * Changes whose request fails stay unsent.
 */
export async function sendUnsentMemories(
  role: Contact,
  { ignoresPause = false }: SendMemoriesOptions = {},
): Promise<boolean> {
  const isPaused = isContactMemorySyncPaused() && !ignoresPause;
  if (isPaused || !hasUnsentMemories(role)) return false;
  await sendMemoryChanges(role.id, getUnsentChanges, AUTO_RETRIED_REQUEST_OPTIONS);
  return true;
}

/** Sends the unsent memories of one role after another, until `shouldStop` returns true. */
export async function sendAllUnsentMemories(
  shouldStop: () => boolean,
  options?: SendMemoriesOptions,
): Promise<void> {
  for (const role of getContacts()) {
    if (shouldStop()) return;
    await sendUnsentMemories(role, options);
  }
}

/**
 * Sends all unsent memories before a sign-out, while the background sync is paused. Stops if
 * another account has signed in. `saveUnsentMemoriesForNextSignIn` keeps what could not be sent.
 */
export const sendMemoriesBeforeSignOut = (isSameAccount: () => boolean): Promise<void> =>
  sendAllUnsentMemories(() => !isSameAccount(), { ignoresPause: true });
