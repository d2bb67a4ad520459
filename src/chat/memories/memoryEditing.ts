import { getNewRemoteMemoriesForEditing, mergeMemoryLists } from '@/ai/memories';
import type { MemoryItem } from '@/model';
import {
  getNextClientMemoryTs,
  MEMORY_MAX_LENGTH,
  memoryListToMemories,
  truncateMemoryContent,
} from '@/roles/memories';
import type { RemoteMemory } from '@/roles/memorySync';
import { getMemoryRenderKey, hasMemoryId } from './memoryIds';

export interface MemoryEditState {
  /** The memories that the screen shows, including the user's changes. */
  rows: MemoryItem[];
  /** The memories without the user's changes. Compared with `rows` to detect changes. */
  baseline: MemoryItem[];
  /**
   * The memories that the user has removed. Saving deletes only these memories on the server,
   * because a memory that is missing from `rows` may just not be loaded yet.
   */
  removed: MemoryItem[];
}

export const createMemoryEditState = (list: readonly MemoryItem[]): MemoryEditState => ({
  rows: [...list],
  baseline: [...list],
  removed: [],
});

/** Adds a new memory at the top of the list. Does nothing if the text is blank. */
export function addMemory(editState: MemoryEditState, text: string): MemoryEditState {
  const content = truncateMemoryContent(text);
  if (!content) return editState;
  const clientMemoryTs = getNextClientMemoryTs(editState.rows);
  return { ...editState, rows: [{ content, clientMemoryTs }, ...editState.rows] };
}

/**
 * Replaces the text of a memory. Keeps spaces at the start and the end of the text, because the
 * user may still be typing.
 */
export const changeMemoryText = (
  editState: MemoryEditState,
  key: string,
  text: string,
): MemoryEditState => ({
  ...editState,
  rows: editState.rows.map((item) =>
    getMemoryRenderKey(item) === key
      ? { ...item, content: text.slice(0, MEMORY_MAX_LENGTH) }
      : item,
  ),
});

export function removeMemory(editState: MemoryEditState, key: string): MemoryEditState {
  const isRemoved = (item: MemoryItem) => getMemoryRenderKey(item) === key;
  return {
    ...editState,
    rows: editState.rows.filter((item) => !isRemoved(item)),
    removed: [...editState.removed, ...editState.rows.filter(isRemoved)],
  };
}

/**
 * Adds memories from the server to the editor, without changing what the user has edited. Skips
 * memories that the editor already contains or that the user has removed.
 */
export function mergeFetchedMemoriesIntoEditor(
  editState: MemoryEditState,
  remote: readonly RemoteMemory[],
): MemoryEditState {
  const { rows, baseline, removed } = editState;
  const newMemories = getNewRemoteMemoriesForEditing([...baseline, ...rows, ...removed], remote);
  if (newMemories.length === 0) return editState;
  return {
    ...editState,
    rows: mergeMemoryLists(rows, newMemories),
    baseline: mergeMemoryLists(baseline, newMemories),
  };
}

/**
 * Replaces the editor's state with `next`, a changed copy of `before`. Memories that were loaded in
 * the meantime are missing from `next`, so they are added.
 */
export function mergeEditWithNewlyLoadedMemories(
  current: MemoryEditState,
  { before, next }: { before: MemoryEditState; next: MemoryEditState },
): MemoryEditState {
  const earlierKeys = new Set(before.rows.map(getMemoryRenderKey));
  const loaded = current.rows.filter((item) => !earlierKeys.has(getMemoryRenderKey(item)));
  if (loaded.length === 0) return next;
  return {
    ...next,
    rows: mergeMemoryLists(next.rows, loaded),
    baseline: mergeMemoryLists(next.baseline, loaded),
  };
}

/** Applies `clean` to the text of each memory. Removes memories whose text is blank afterwards. */
export function trimTextsAndRemoveBlankMemories(
  editState: MemoryEditState,
  clean: (text: string) => string = (text) => text,
): MemoryEditState {
  const rows = editState.rows.map((item) => ({
    ...item,
    content: truncateMemoryContent(clean(item.content)),
  }));
  return {
    ...editState,
    rows: rows.filter(({ content }) => content),
    removed: [...editState.removed, ...rows.filter(({ content }) => !content)],
  };
}

/**
 * Whether changes from an earlier save, or any deletions, must still be sent to the server. Ignores
 * new memories if the role exists only on this device, because the server would refuse them.
 */
export function hasUnsentMemoryEdits(
  { rows, removed }: MemoryEditState,
  isRoleOnServer: boolean,
): boolean {
  const isUnsent = ({ id, pendingUpdate }: MemoryItem) =>
    Boolean(pendingUpdate && (id || isRoleOnServer));
  return rows.some(isUnsent) || removed.some(hasMemoryId);
}

export const hasUnsavedMemoryEdits = ({ rows, baseline }: MemoryEditState): boolean =>
  memoryListToMemories(rows) !== memoryListToMemories(baseline);
