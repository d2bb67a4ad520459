import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { getContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { getDeletedMemories, noteDeletedMemories } from './deletedMemories';
import { getStoredMemoryList, storeMemoryList } from './storeMemoryList';
import { hasUnsentMemories, isUnsent, sendChanges } from './unsentMemories';

/*
 * A sign-out deletes the memories on the device. Those that the server has not received are stored
 * here, and restored when the same user signs in again.
 */

interface WaitingMemories {
  roleId: string;
  memories: MemoryItem[];
  /** The client ids of memories to delete on the server. */
  deleted: string[];
}

const getStorageKey = (userId: string): string => `unsent_memories:${userId}`;

function readWaiting(userId: string): WaitingMemories[] {
  const stored = tryParse(SyncStorage.getItem(getStorageKey(userId)) ?? '[]');
  return Array.isArray(stored) ? (stored as WaitingMemories[]) : [];
}

function writeWaiting(userId: string, waiting: WaitingMemories[]): void {
  if (waiting.length > 0) SyncStorage.setItem(getStorageKey(userId), JSON.stringify(waiting));
  else SyncStorage.removeItem(getStorageKey(userId));
}

export const hasWaitingMemories = (): boolean => getContacts().some(hasUnsentMemories);

/** Sends all unsent memories before a sign-out. The background sync is paused by then. */
export async function sendWaitingMemories(isSameAccount: () => boolean): Promise<void> {
  for (const role of getContacts().filter(hasUnsentMemories)) {
    if (!isSameAccount()) return;
    await sendChanges(role);
  }
}

const collectUnsent = (role: Contact): WaitingMemories => ({
  roleId: role.id,
  memories: getStoredMemoryList(role).filter(isUnsent),
  deleted: role.cid ? getDeletedMemories(role.cid) : [],
});

/** Stores all unsent memories for the user's next sign-in. */
export function keepWaitingMemories(userId: string): void {
  const waiting = getContacts()
    .map(collectUnsent)
    .filter(({ memories, deleted }) => memories.length > 0 || deleted.length > 0);
  if (waiting.length === 0) return;
  // Keep those of an earlier sign-out, too, whose role may not have been loaded since.
  const all = [...waiting, ...readWaiting(userId)];
  try {
    writeWaiting(userId, all);
  } catch {
    // The storage is full, so delete the cached memories now, which the sign-out deletes anyway.
    SyncStorage.removeItem(STORAGE_KEYS.MEMORY_LIST_MAP);
    writeWaiting(userId, all);
  }
}

/** Deletes the stored memories of a user whose account is being deleted. */
export const forgetWaitingMemories = (userId: string): void =>
  SyncStorage.removeItem(getStorageKey(userId));

function restoreForRole(role: Contact, { memories, deleted }: WaitingMemories): void {
  const restoredIds = new Set(memories.map(({ clientMemoryId }) => clientMemoryId));
  const others = getStoredMemoryList(role).filter(
    ({ clientMemoryId }) => !restoredIds.has(clientMemoryId),
  );
  // With this flag, they are sent even during the one-time upload of older memories.
  const unsent = memories.map((item) => ({ ...item, pendingUpdate: true }));
  const getTime = ({ clientMemoryTs = 0 }: MemoryItem) => clientMemoryTs;
  storeMemoryList(
    role,
    [...unsent, ...others].sort((a, b) => getTime(b) - getTime(a)),
  );
  if (role.cid) noteDeletedMemories(role.cid, deleted);
}

/** Restores the unsent memories of the user's last sign-out. Those of unknown roles stay stored. */
export function restoreWaitingMemories(): void {
  const userId = getUserId();
  const waiting = userId ? readWaiting(userId) : [];
  if (!userId || waiting.length === 0) return;
  const notRestored = waiting.filter((kept) => {
    const role = getContacts().find(({ id }) => id === kept.roleId);
    if (role) restoreForRole(role, kept);
    return !role;
  });
  writeWaiting(userId, notRestored);
}
