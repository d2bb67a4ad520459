import { getNewRemoteMemoriesForEditing, mergeMemoryLists } from '@/ai/memories';
import type { MemoryItem } from '@/model';
import {
  getNextClientMemoryTs,
  MEMORY_MAX_LENGTH,
  memoryListToMemories,
  truncateMemoryContent,
} from '@/roles/memories';
import type { RemoteMemory } from '@/roles/memorySync';
import { getMemoryRenderKey } from './memoryIds';

/** The state of a role's memories while the user edits them. */
export interface MemoryEditing {
  /** The memories as the screen shows them, with the user's changes. */
  rows: MemoryItem[];
  /** The memories before the user's changes. Used to detect changes. */
  baseline: MemoryItem[];
  /**
   * The memories that the user has removed. Only these are deleted on the server. Other memories
   * may be missing from `rows` because they are not loaded.
   */
  removed: MemoryItem[];
}

export const startEditing = (list: readonly MemoryItem[]): MemoryEditing => ({
  rows: [...list],
  baseline: [...list],
  removed: [],
});

/** Adds a new memory at the top of the list. Ignores blank texts. */
export function addMemory(editing: MemoryEditing, text: string): MemoryEditing {
  const content = truncateMemoryContent(text);
  if (!content) return editing;
  const clientMemoryTs = getNextClientMemoryTs(editing.rows);
  return { ...editing, rows: [{ content, clientMemoryTs }, ...editing.rows] };
}

/**
 * Replaces the text of a memory. Does not remove spaces at its start and end, because the user may
 * still be typing.
 */
export const changeMemory = (editing: MemoryEditing, key: string, text: string): MemoryEditing => ({
  ...editing,
  rows: editing.rows.map((item) =>
    getMemoryRenderKey(item) === key
      ? { ...item, content: text.slice(0, MEMORY_MAX_LENGTH) }
      : item,
  ),
});

export function removeMemory(editing: MemoryEditing, key: string): MemoryEditing {
  const isRemoved = (item: MemoryItem) => getMemoryRenderKey(item) === key;
  return {
    ...editing,
    rows: editing.rows.filter((item) => !isRemoved(item)),
    removed: [...editing.removed, ...editing.rows.filter(isRemoved)],
  };
}

/**
 * Adds memories that the server has returned after the editing began. Keeps all changes of the
 * user.
 */
export function addServerMemories(
  editing: MemoryEditing,
  remote: readonly RemoteMemory[],
): MemoryEditing {
  const { rows, baseline, removed } = editing;
  const newMemories = getNewRemoteMemoriesForEditing([...baseline, ...rows, ...removed], remote);
  if (newMemories.length === 0) return editing;
  return {
    ...editing,
    rows: mergeMemoryLists(rows, newMemories),
    baseline: mergeMemoryLists(baseline, newMemories),
  };
}

/** Applies `clean` to the text of each memory. Removes memories whose text is blank after that. */
export function cleanMemories(
  editing: MemoryEditing,
  clean: (text: string) => string = (text) => text,
): MemoryEditing {
  const rows = editing.rows.map((item) => ({
    ...item,
    content: truncateMemoryContent(clean(item.content)),
  }));
  return {
    ...editing,
    rows: rows.filter(({ content }) => content),
    removed: [...editing.removed, ...rows.filter(({ content }) => !content)],
  };
}

/** Whether the user has changed, added or removed a memory. */
export const hasChanges = ({ rows, baseline }: MemoryEditing): boolean =>
  memoryListToMemories(rows) !== memoryListToMemories(baseline);
