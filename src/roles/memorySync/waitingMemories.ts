import { tryParse } from '@/core/app';
import { getUserId } from '@/core/profile';
import { getContacts, STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { Contact, MemoryItem } from '@/model';
import { getDeletedMemories, noteDeletedMemories } from './deletedMemories';
import { getStoredMemoryList, storeMemoryList } from './storeMemoryList';
import { hasUnsentMemories, isUnsent, sendChanges } from './unsentMemories';

/*
 * A sign-out clears what the device remembers. What the server has not taken by then waits here
 * until its user is back.
 */

interface WaitingMemories {
  roleId: string;
  memories: MemoryItem[];
  /** Client ids of memories that are to be deleted. */
  deleted: string[];
}

const keyOf = (userId: string): string => `unsent_memories:${userId}`;

function readWaiting(userId: string): WaitingMemories[] {
  const stored = tryParse(SyncStorage.getItem(keyOf(userId)) ?? '[]');
  return Array.isArray(stored) ? (stored as WaitingMemories[]) : [];
}

function writeWaiting(userId: string, waiting: WaitingMemories[]): void {
  if (waiting.length > 0) SyncStorage.setItem(keyOf(userId), JSON.stringify(waiting));
  else SyncStorage.removeItem(keyOf(userId));
}

export const hasWaitingMemories = (): boolean => getContacts().some(hasUnsentMemories);

/** The last chance before a sign-out, when the upload in the background has stopped already. */
export async function sendWaitingMemories(isSameAccount: () => boolean): Promise<void> {
  for (const role of getContacts().filter(hasUnsentMemories)) {
    if (!isSameAccount()) return;
    await sendChanges(role);
  }
}

const collect = (role: Contact): WaitingMemories => ({
  roleId: role.id,
  memories: getStoredMemoryList(role).filter(isUnsent),
  deleted: role.cid ? getDeletedMemories(role.cid) : [],
});

/** Puts by for their user what still waits, just before the device forgets it. */
export function keepWaitingMemories(userId: string): void {
  const waiting = getContacts()
    .map(collect)
    .filter(({ memories, deleted }) => memories.length > 0 || deleted.length > 0);
  if (waiting.length === 0) return;
  // What an earlier sign-out has put by may not have found its role yet.
  const all = [...waiting, ...readWaiting(userId)];
  try {
    writeWaiting(userId, all);
  } catch {
    // The store is full, and what is about to go anyway makes room.
    SyncStorage.removeItem(STORAGE_KEYS.MEMORY_LIST_MAP);
    writeWaiting(userId, all);
  }
}

/** For an account that is deleted itself: nobody will come back for them. */
export const forgetWaitingMemories = (userId: string): void =>
  SyncStorage.removeItem(keyOf(userId));

function giveBack(role: Contact, { memories, deleted }: WaitingMemories): void {
  const known = getStoredMemoryList(role);
  const names = new Set(memories.map(({ clientMemoryId }) => clientMemoryId));
  const others = known.filter(({ clientMemoryId }) => !names.has(clientMemoryId));
  // The flag has them sent, whatever the upload of older memories does.
  const unsent = memories.map((item) => ({ ...item, pendingUpdate: true }));
  const timeOf = ({ clientMemoryTs = 0 }: MemoryItem) => clientMemoryTs;
  storeMemoryList(
    role,
    [...unsent, ...others].sort((a, b) => timeOf(b) - timeOf(a)),
  );
  if (role.cid) noteDeletedMemories(role.cid, deleted);
}

/** Gives the roles back what they remembered when their user signed out. */
export function restoreWaitingMemories(): void {
  const userId = getUserId();
  const waiting = userId ? readWaiting(userId) : [];
  if (!userId || waiting.length === 0) return;
  const left = waiting.filter((kept) => {
    const role = getContacts().find(({ id }) => id === kept.roleId);
    if (role) giveBack(role, kept);
    return !role;
  });
  writeWaiting(userId, left);
}
