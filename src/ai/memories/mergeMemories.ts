import type { Contact, MemoryItem } from '@/model';
import {
  convertMemoriesToList,
  ensureMemoryListClientTimestamps,
  normalizeMemoryList,
} from '@/roles/memories';
import type { RemoteMemory } from '@/roles/memorySync';

/*
 * Merges a role's memories on the device with those on the server. Two memories are the same if
 * their server id, their client id or their text is equal.
 */

const present = (...names: (string | false | undefined)[]): string[] =>
  names.filter((name): name is string => Boolean(name));

export const getMemoryMergeIdentityCandidates = ({
  id,
  clientMemoryId,
  content,
}: MemoryItem): string[] =>
  present(
    id && `id:${id}`,
    clientMemoryId && `client:${clientMemoryId}`,
    content && `content:${content}`,
  );

/** An edited memory has a new text, so only compare ids. */
const getPendingUpdateIdentityCandidates = ({ id, clientMemoryId }: MemoryItem): string[] =>
  present(clientMemoryId && `client:${clientMemoryId}`, id && `id:${id}`);

export const mapRemoteMemoriesToList = (remote: readonly RemoteMemory[]): MemoryItem[] =>
  remote
    .map(({ id, clientMemoryId, clientMemoryTs, content }) => ({
      id,
      clientMemoryId,
      clientMemoryTs,
      content: content.trim(),
    }))
    .filter(({ content }) => content !== '');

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
  const known = new Set(baseList.flatMap(getMemoryMergeIdentityCandidates));
  const fresh = incomingList.filter((item) => {
    const keys = getMemoryMergeIdentityCandidates(item);
    if (keys.some((key) => known.has(key))) return false;
    keys.forEach((key) => known.add(key));
    return true;
  });
  return [...baseList, ...fresh];
}

/** Replaces memories of the server by the edited versions that the server does not have yet. */
function layEditsOver(remote: readonly MemoryItem[], edits: readonly MemoryItem[]): MemoryItem[] {
  const editsByName = new Map(
    edits.flatMap((edit) => getPendingUpdateIdentityCandidates(edit).map((name) => [name, edit])),
  );
  const matched = new Set<MemoryItem>();
  const edited = remote.map((item) => {
    const edit = getPendingUpdateIdentityCandidates(item)
      .map((name) => editsByName.get(name))
      .find(Boolean);
    if (!edit) return item;
    matched.add(edit);
    return {
      ...edit,
      id: item.id || edit.id,
      clientMemoryId: item.clientMemoryId || edit.clientMemoryId,
      pendingUpdate: true,
    };
  });
  return [...edited, ...edits.filter((edit) => !matched.has(edit))];
}

/**
 * Merges a page of memories from the server with the unsent changes of this device. Drops sent
 * memories that the page does not contain: they were deleted on another device, or are on another
 * page.
 */
export function mergeContactAndRemoteMemories(
  contactMemoryList: readonly MemoryItem[],
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const remote = mapRemoteMemoriesToList(remoteMemories);
  const unsent = contactMemoryList.filter(({ id, pendingUpdate }) => !id || pendingUpdate);
  if (remote.length === 0) return unsent;
  return mergeMemoryLists(
    layEditsOver(
      remote,
      unsent.filter(({ id }) => id),
    ),
    getLocalPendingMemoryList(unsent),
  );
}

/** Returns the memories of a further page that are not in the edited list yet. */
export function getNewRemoteMemoriesForEditing(
  baselineList: readonly MemoryItem[],
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const known = new Set(baselineList.flatMap(getMemoryMergeIdentityCandidates));
  return mapRemoteMemoriesToList(remoteMemories).filter(
    (item) => !getMemoryMergeIdentityCandidates(item).some((name) => known.has(name)),
  );
}

/** Returns the list that the user sees when opening the memory editor. */
export function getInitialMemoryList(
  contact: Contact,
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const own = getContactMemoryList(contact);
  const isAnyKnown = own.length > 0 || remoteMemories.length > 0;
  return ensureMemoryListClientTimestamps(
    isAnyKnown
      ? mergeContactAndRemoteMemories(own, remoteMemories)
      : getLocalMemoriesFallbackList(contact),
  );
}
