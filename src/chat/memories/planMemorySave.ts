import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { ensureMemoryListClientTimestamps } from '@/roles/memories';
import type { MemoryChanges } from '@/roles/memorySync';
import type { MemoryEditState } from './memoryEditing';
import { hasMemoryId, isSameMemory } from './memoryIds';
import {
  getPendingManualContentUpdateIndexes,
  getPendingManualCreateIndexes,
} from './pendingChanges';

export interface MemorySavePlan extends MemoryChanges {
  /** All memories of the role after the save. */
  list: MemoryItem[];
}

/**
 * Adds the server's ids to memories that were uploaded while the user was editing. Without the ids,
 * the app could not change or delete these memories on the server.
 */
function addMissingIds(editing: MemoryEditState, cached: readonly MemoryItem[]): MemoryEditState {
  // Find the memories that were uploaded while the user was editing. Compare `cached` with
  // `editing.baseline`, not with `editing.rows`, because the user may have changed the texts in
  // `rows`.
  const uploadedByTime = new Map<MemoryItem['clientMemoryTs'], MemoryItem | undefined>();
  for (const { clientMemoryTs, content } of editing.baseline.filter((item) => !hasMemoryId(item))) {
    const uploaded = cached.find(
      (item) =>
        hasMemoryId(item) && item.clientMemoryTs === clientMemoryTs && item.content === content,
    );
    uploadedByTime.set(clientMemoryTs, uploaded);
  }

  const addId = (item: MemoryItem): MemoryItem => {
    if (item.id) return item;
    const uploaded = item.clientMemoryId
      ? cached.find((known) => isSameMemory(known, item))
      : uploadedByTime.get(item.clientMemoryTs);
    if (!uploaded) return item;
    return { ...item, id: uploaded.id, clientMemoryId: uploaded.clientMemoryId };
  };
  return {
    ...editing,
    rows: editing.rows.map(addId),
    baseline: editing.baseline.map(addId),
    removed: editing.removed.map(addId),
  };
}

/**
 * Returns the list to store on the device, and the changes to send to the server. `cached` is the
 * role's current list on the device.
 */
export function planMemorySave(
  editing: MemoryEditState,
  cached: readonly MemoryItem[],
): MemorySavePlan {
  const { rows, baseline, removed } = addMissingIds(editing, cached);
  const shown = ensureMemoryListClientTimestamps(rows);
  // Keep memories that the role has added while the user was editing. The screen does not show
  // them, so they are not in `rows`.
  const unseen = cached.filter(
    (item) =>
      hasMemoryId(item) && ![...shown, ...removed].some((known) => isSameMemory(known, item)),
  );
  const lists = { previousMemoryList: baseline, nextMemoryList: [...unseen, ...shown] };
  const creates = getPendingManualCreateIndexes(lists).filter((index) => index >= unseen.length);
  const updates = getPendingManualContentUpdateIndexes(lists);

  // `pendingUpdate` marks changes that the server has not received yet. The mark is stored on the
  // device, so that failed requests are retried after the app restarts.
  const list = lists.nextMemoryList.map((item, index): MemoryItem => {
    if (creates.includes(index)) {
      return {
        ...item,
        clientMemoryId: item.clientMemoryId || createId(),
        pendingUpdate: true,
      };
    }
    return updates.includes(index) ? { ...item, pendingUpdate: true } : item;
  });
  return {
    list,
    newMemories: creates.map((index) => list[index]!),
    updatedMemories: updates.map((index) => list[index]!),
    deletedMemories: removed.filter(hasMemoryId),
  };
}
