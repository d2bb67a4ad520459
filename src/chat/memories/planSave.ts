import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { ensureMemoryListClientTimestamps } from '@/roles/memories';
import type { MemoryChanges } from '@/roles/memorySync';
import type { MemoryEditing } from './memoryEditing';
import { hasMemoryId, isSameMemory } from './memoryIds';
import {
  getPendingManualContentUpdateIndexes,
  getPendingManualCreateIndexes,
} from './pendingChanges';

interface SavePlan extends MemoryChanges {
  /** All memories of the role after saving. */
  list: MemoryItem[];
}

/**
 * Adds ids to memories that were uploaded in the background after the editing began. Finds these
 * memories in the cache by time and text.
 */
function addNewIds(editing: MemoryEditing, cached: readonly MemoryItem[]): MemoryEditing {
  // Compare with the texts from before the editing, because the user may have changed them since.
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
    rows: editing.rows.map(addId),
    baseline: editing.baseline.map(addId),
    removed: editing.removed.map(addId),
  };
}

/**
 * Returns what to store on the device, and which requests to send to the server. `cached` is the
 * role's current list of memories.
 */
export function planSave(editing: MemoryEditing, cached: readonly MemoryItem[]): SavePlan {
  const { rows, baseline, removed } = addNewIds(editing, cached);
  const shown = ensureMemoryListClientTimestamps(rows);
  // Keep memories that the role has added during the editing, since the user has not seen them.
  const unseen = cached.filter(
    (item) =>
      hasMemoryId(item) && ![...shown, ...removed].some((known) => isSameMemory(known, item)),
  );
  const lists = { previousMemoryList: baseline, nextMemoryList: [...unseen, ...shown] };
  const creates = getPendingManualCreateIndexes(lists).filter((index) => index >= unseen.length);
  const updates = getPendingManualContentUpdateIndexes(lists);

  // `pendingUpdate` marks changes that the server does not have yet. It is stored, so that failed
  // requests are repeated after a restart.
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
