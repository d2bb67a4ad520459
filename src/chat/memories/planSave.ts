import type { MemoryItem } from '@/model';
import { createId } from '@/platform/ids';
import { ensureMemoryListClientTimestamps } from '@/roles/memories';
import type { MemoryChanges } from '@/roles/memorySync';
import type { MemoryEditing } from './memoryEditing';
import { isNamed, isSameMemory } from './memoryNames';
import {
  getPendingManualContentUpdateIndexes,
  getPendingManualCreateIndexes,
} from './pendingChanges';

interface SavePlan extends MemoryChanges {
  /** All that the role remembers from now on. */
  list: MemoryItem[];
}

/**
 * The background upload may have reached memories since the editing began. What it calls them is
 * in the cache, under the same time and text.
 */
function takeNames(editing: MemoryEditing, cached: readonly MemoryItem[]): MemoryEditing {
  const names = new Map(
    editing.baseline
      .filter((item) => !isNamed(item))
      .map(({ clientMemoryTs, content }) => [
        clientMemoryTs,
        cached.find(
          (item) =>
            isNamed(item) && item.clientMemoryTs === clientMemoryTs && item.content === content,
        ),
      ]),
  );
  const name = (item: MemoryItem): MemoryItem => {
    const twin = item.clientMemoryId
      ? cached.find((known) => isSameMemory(known, item))
      : !item.id && names.get(item.clientMemoryTs);
    if (item.id || !twin) return item;
    return { ...item, id: twin.id, clientMemoryId: twin.clientMemoryId };
  };
  return {
    rows: editing.rows.map(name),
    baseline: editing.baseline.map(name),
    removed: editing.removed.map(name),
  };
}

/** What a save is to store and to tell the server. `cached` is what the role remembers by now. */
export function planSave(editing: MemoryEditing, cached: readonly MemoryItem[]): SavePlan {
  const { rows, baseline, removed } = takeNames(editing, cached);
  const edited = ensureMemoryListClientTimestamps(rows);
  // What the role has come to remember meanwhile, and was never on the screen.
  const carried = cached.filter(
    (item) => isNamed(item) && ![...edited, ...removed].some((known) => isSameMemory(known, item)),
  );
  const lists = { previousMemoryList: baseline, nextMemoryList: [...carried, ...edited] };
  const creates = getPendingManualCreateIndexes(lists).filter((index) => index >= carried.length);
  const updates = getPendingManualContentUpdateIndexes(lists);

  const list = lists.nextMemoryList.map((item, index) => ({
    ...item,
    ...(creates.includes(index) && { clientMemoryId: item.clientMemoryId || createId() }),
    // It stays so until the server has answered, be it after the next start.
    ...([...creates, ...updates].includes(index) && { pendingUpdate: true }),
  }));
  return {
    list,
    creates: creates.map((index) => list[index]!),
    updates: updates.map((index) => list[index]!),
    deletions: removed.filter(isNamed),
  };
}
