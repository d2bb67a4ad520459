import type { Contact, MemoryItem } from '@/model';
import {
  convertMemoriesToList,
  ensureMemoryListClientTimestamps,
  normalizeMemoryList,
} from '@/roles/memories';
import type { RemoteMemory } from '@/roles/memorySync';

/*
 * Merges a role's memories on the device with the memories on the server. Two memories are the same
 * if their server id, their client id or their text is equal.
 */

const removeEmptyKeys = (keys: (string | undefined)[]): string[] =>
  keys.filter((key): key is string => Boolean(key));

/**
 * Returns the ids and the text of a memory. If two memories have one of these values in common,
 * they are the same memory.
 */
export const getMemoryMergeIdentityCandidates = ({
  id,
  clientMemoryId,
  content,
}: MemoryItem): string[] =>
  removeEmptyKeys([
    id && `id:${id}`,
    clientMemoryId && `client:${clientMemoryId}`,
    content && `content:${content}`,
  ]);

/**
 * Returns the keys for finding the server's copy of a memory that the user has edited on this
 * device. The text is not a key, because the server still has the old text.
 */
const getPendingUpdateIdentityCandidates = ({ id, clientMemoryId }: MemoryItem): string[] =>
  removeEmptyKeys([clientMemoryId && `client:${clientMemoryId}`, id && `id:${id}`]);

export const mapRemoteMemoriesToList = (remote: readonly RemoteMemory[]): MemoryItem[] =>
  remote
    .map(({ id, clientMemoryId, clientMemoryTs, content }) => ({
      id,
      clientMemoryId,
      clientMemoryTs,
      content: content.trim(),
    }))
    .filter(({ content }) => content !== '');

/**
 * Returns the memories that an earlier app version has stored as a single text. Used if there are no
 * other memories.
 */
export const getLocalMemoriesFallbackList = ({ memories }: Contact): MemoryItem[] =>
  convertMemoriesToList(memories);

export const getContactMemoryList = ({ memoryList }: Contact): MemoryItem[] =>
  normalizeMemoryList(memoryList);

/** Returns the memories that the server does not have yet. */
export const getLocalPendingMemoryList = (list: readonly MemoryItem[]): MemoryItem[] =>
  list.filter(({ id }) => !id);

/** Returns the first list, followed by the memories that only the second list contains. */
export function mergeMemoryLists(
  baseList: readonly MemoryItem[],
  incomingList: readonly MemoryItem[],
): MemoryItem[] {
  if (baseList.length === 0) return [...incomingList];
  const knownKeys = new Set(baseList.flatMap(getMemoryMergeIdentityCandidates));
  const newMemories = incomingList.filter((item) => {
    const keys = getMemoryMergeIdentityCandidates(item);
    if (keys.some((key) => knownKeys.has(key))) return false;
    keys.forEach((key) => knownKeys.add(key));
    return true;
  });
  return [...baseList, ...newMemories];
}

/**
 * Replaces memories from the server with the versions that were edited on this device but not
 * uploaded yet.
 */
function applyUnsentEdits(
  remote: readonly MemoryItem[],
  edits: readonly MemoryItem[],
): MemoryItem[] {
  const editsByKey = new Map<string, MemoryItem>();
  for (const edit of edits) {
    getPendingUpdateIdentityCandidates(edit).forEach((key) => editsByKey.set(key, edit));
  }
  const appliedEdits = new Set<MemoryItem>();
  const edited = remote.map((item) => {
    const key = getPendingUpdateIdentityCandidates(item).find((itemKey) => editsByKey.has(itemKey));
    const edit = key && editsByKey.get(key);
    if (!edit) return item;
    appliedEdits.add(edit);
    return {
      ...edit,
      id: item.id || edit.id,
      clientMemoryId: item.clientMemoryId || edit.clientMemoryId,
      pendingUpdate: true,
    };
  });
  return [...edited, ...edits.filter((edit) => !appliedEdits.has(edit))];
}

/**
 * Adds the unsent changes of this device to a page of memories from the server. Ignores all other
 * memories on this device, because they may have been deleted on another device.
 */
export function mergeContactAndRemoteMemories(
  contactMemoryList: readonly MemoryItem[],
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const remote = mapRemoteMemoriesToList(remoteMemories);
  const unsent = contactMemoryList.filter(({ id, pendingUpdate }) => !id || pendingUpdate);
  if (remote.length === 0) return unsent;
  const edits = unsent.filter(({ id }) => id);
  return mergeMemoryLists(applyUnsentEdits(remote, edits), getLocalPendingMemoryList(unsent));
}

/**
 * Returns the server's memories that the editor must add. The memories in `baselineList` are
 * already in the editor, or the user has removed them there.
 */
export function getNewRemoteMemoriesForEditing(
  baselineList: readonly MemoryItem[],
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const knownKeys = new Set(baselineList.flatMap(getMemoryMergeIdentityCandidates));
  return mapRemoteMemoriesToList(remoteMemories).filter(
    (item) => !getMemoryMergeIdentityCandidates(item).some((key) => knownKeys.has(key)),
  );
}

/**
 * Combines the memories that were just fetched from the server with the unsent changes of this
 * device. The caller stores the result on the device.
 */
export function getInitialMemoryList(
  contact: Contact,
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const localList = getContactMemoryList(contact);
  const hasMemories = localList.length > 0 || remoteMemories.length > 0;
  const list = hasMemories
    ? mergeContactAndRemoteMemories(localList, remoteMemories)
    : getLocalMemoriesFallbackList(contact);
  return ensureMemoryListClientTimestamps(list);
}
