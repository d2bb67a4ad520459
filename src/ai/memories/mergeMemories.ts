import type { Contact, MemoryItem } from '@/model';
import {
  convertMemoriesToList,
  ensureMemoryListClientTimestamps,
  normalizeMemoryList,
} from '@/roles/memories';
import type { RemoteMemory } from '@/roles/memorySync';

/*
 * What the device remembers of a role, brought together with what the server does. A memory is
 * the same on both sides when any of its names is: the server's, the device's, or its text.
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

/** An edit has another text than what it edits. */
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

/** What the server does not know yet. */
export const getLocalPendingMemoryList = (list: readonly MemoryItem[]): MemoryItem[] =>
  list.filter(({ id }) => !id);

/** The first list, followed by what only the second one has. */
export function mergeMemoryLists(
  baseList: readonly MemoryItem[],
  incomingList: readonly MemoryItem[],
): MemoryItem[] {
  if (baseList.length === 0) return [...incomingList];
  const known = new Set(baseList.flatMap(getMemoryMergeIdentityCandidates));
  const fresh = incomingList.filter((item) => {
    const names = getMemoryMergeIdentityCandidates(item);
    if (names.some((name) => known.has(name))) return false;
    names.forEach((name) => known.add(name));
    return true;
  });
  return [...baseList, ...fresh];
}

/** The server's memories with the edits that it has yet to get laid over them. */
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
 * The server's page, with what it has yet to get from this device. What the server knew and no
 * longer returns was deleted elsewhere, or lies beyond the page.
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

/** What a further page of the server brings into a list that is being edited. */
export function getNewRemoteMemoriesForEditing(
  baselineList: readonly MemoryItem[],
  remoteMemories: readonly RemoteMemory[],
): MemoryItem[] {
  const known = new Set(baselineList.flatMap(getMemoryMergeIdentityCandidates));
  return mapRemoteMemoriesToList(remoteMemories).filter(
    (item) => !getMemoryMergeIdentityCandidates(item).some((name) => known.has(name)),
  );
}

/** The list with which the user begins to edit a role's memories. */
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
