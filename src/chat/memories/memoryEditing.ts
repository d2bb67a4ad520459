import { getNewRemoteMemoriesForEditing, mergeMemoryLists } from '@/ai/memories';
import type { MemoryItem } from '@/model';
import {
  getNextClientMemoryTs,
  MEMORY_MAX_LENGTH,
  memoryListToMemories,
  truncateMemoryContent,
} from '@/roles/memories';
import type { RemoteMemory } from '@/roles/memorySync';
import { getMemoryRenderKey } from './memoryNames';

/** A role's memories while the user edits them. */
export interface MemoryEditing {
  /** As they stand on the screen. */
  rows: MemoryItem[];
  /** As they were when the editing began. */
  baseline: MemoryItem[];
  /** What the user took away. Nothing else is deleted, whatever may be missing from the rows. */
  removed: MemoryItem[];
}

export const startEditing = (list: readonly MemoryItem[]): MemoryEditing => ({
  rows: [...list],
  baseline: [...list],
  removed: [],
});

/** The new memory stands first. Nothing changes when it has no words. */
export function addMemory(editing: MemoryEditing, text: string): MemoryEditing {
  const content = truncateMemoryContent(text);
  if (!content) return editing;
  const clientMemoryTs = getNextClientMemoryTs(editing.rows);
  return { ...editing, rows: [{ content, clientMemoryTs }, ...editing.rows] };
}

/** Blanks at the ends stay while the user types. */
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

/** What the server sends meanwhile joins the end. What the user has touched stays as it is. */
export function takeServerMemories(
  editing: MemoryEditing,
  remote: readonly RemoteMemory[],
): MemoryEditing {
  const { rows, baseline, removed } = editing;
  const news = getNewRemoteMemoriesForEditing([...baseline, ...rows, ...removed], remote);
  if (news.length === 0) return editing;
  return {
    ...editing,
    rows: mergeMemoryLists(rows, news),
    baseline: mergeMemoryLists(baseline, news),
  };
}

/** Passes every text on. A memory without words is one that the user took away. */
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

/** The words are others, or memories are. */
export const hasChanges = ({ rows, baseline }: MemoryEditing): boolean =>
  memoryListToMemories(rows) !== memoryListToMemories(baseline);
