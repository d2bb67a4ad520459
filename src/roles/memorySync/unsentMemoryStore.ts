import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { getContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { getDeletedMemoryIds, recordDeletedMemoryIds } from './deletedMemories';
import { getRoleMemories, storeRoleMemories } from './storeRoleMemories';
import { isUnsentMemory } from './unsentMemories';

/*
 * A sign-out deletes the memories on the device. Memories that the server has not received are
 * stored here, and restored when the same user signs in again.
 */

interface UnsentMemoriesOfRole {
  roleId: string;
  memories: MemoryItem[];
  /** The client ids of memories to delete on the server. */
  deleted: string[];
}

const getStorageKey = (userId: string): string => `unsent_memories:${userId}`;

function readUnsentMemories(userId: string): UnsentMemoriesOfRole[] {
  const stored = tryParse(SyncStorage.getItem(getStorageKey(userId)) ?? '[]');
  return Array.isArray(stored) ? (stored as UnsentMemoriesOfRole[]) : [];
}

function writeUnsentMemories(userId: string, unsentMemories: UnsentMemoriesOfRole[]): void {
  if (unsentMemories.length > 0)
    SyncStorage.setItem(getStorageKey(userId), JSON.stringify(unsentMemories));
  else SyncStorage.removeItem(getStorageKey(userId));
}

/**
 * Adds the client id that memories from early app versions may lack, because `isUnsentMemory`
 * ignores memories without it. Skips memories with an `id`, because the server already has them.
 */
const addClientIdIfNeverSent = (memory: MemoryItem): MemoryItem =>
  memory.id ? memory : { ...memory, clientMemoryId: memory.clientMemoryId || createId() };

const collectUnsentMemories = (role: Contact): UnsentMemoriesOfRole => ({
  roleId: role.id,
  memories: getRoleMemories(role).map(addClientIdIfNeverSent).filter(isUnsentMemory),
  deleted: role.cid ? getDeletedMemoryIds(role.cid) : [],
});

/**
 * Stores all unsent memories during a sign-out, for the user's next sign-in. Throws if the storage
 * is full. The caller then continues the sign-out, and the memories are lost.
 */
export function saveUnsentMemoriesForNextSignIn(userId: string): void {
  const unsentMemories = getContacts()
    .map(collectUnsentMemories)
    .filter(({ memories, deleted }) => memories.length > 0 || deleted.length > 0);
  if (unsentMemories.length === 0) return;
  // Also keep the memories from earlier sign-outs, which stay stored until their role is loaded.
  const allMemories = [...unsentMemories, ...readUnsentMemories(userId)];
  try {
    writeUnsentMemories(userId, allMemories);
  } catch {
    // The storage is full. Free space by deleting the cached memories, which are not needed after
    // the sign-out.
    SyncStorage.removeItem(STORAGE_KEYS.MEMORY_LIST_MAP);
    writeUnsentMemories(userId, allMemories);
  }
}

/**
 * Call this only when the user's account is deleted, because unsent memories exist nowhere else.
 */
export const deleteUnsentMemories = (userId: string): void =>
  SyncStorage.removeItem(getStorageKey(userId));

function restoreMemoriesOfRole(role: Contact, { memories, deleted }: UnsentMemoriesOfRole): void {
  const restoredIds = new Set(memories.map(({ clientMemoryId }) => clientMemoryId));
  const otherMemories = getRoleMemories(role).filter(
    ({ clientMemoryId }) => !restoredIds.has(clientMemoryId),
  );
  // Mark the memories as unsent. Otherwise, they would only be sent after the one-time upload of
  // all older memories.
  const unsent = memories.map((item) => ({ ...item, pendingUpdate: true }));
  const getTime = ({ clientMemoryTs = 0 }: MemoryItem) => clientMemoryTs;
  storeRoleMemories(
    role,
    [...unsent, ...otherMemories].sort((a, b) => getTime(b) - getTime(a)),
  );
  if (role.cid) recordDeletedMemoryIds(role.cid, deleted);
}

/**
 * Restores memories and deletions that were not sent before a sign-out. If a role is not loaded yet
 * or lacks its `cid`, a later call restores what is missing.
 */
export function restoreUnsentMemories(): void {
  const userId = getUserId();
  const unsentMemories = userId ? readUnsentMemories(userId) : [];
  if (!userId || unsentMemories.length === 0) return;
  const notRestored = unsentMemories.flatMap((storedForRole) => {
    const role = getContacts().find(({ id }) => id === storedForRole.roleId);
    if (!role) return [storedForRole];
    restoreMemoriesOfRole(role, storedForRole);
    const hasUnrecordedDeletions = !role.cid && storedForRole.deleted.length > 0;
    return hasUnrecordedDeletions ? [{ ...storedForRole, memories: [] }] : [];
  });
  writeUnsentMemories(userId, notRestored);
}
