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
  /** The text in the field for a new memory. */
  draft: string;
  /** The React key of the last memory that the user added. */
  lastAddedKey?: string;
}

export const createMemoryEditState = (list: readonly MemoryItem[]): MemoryEditState => ({
  rows: [...list],
  baseline: [...list],
  removed: [],
  draft: '',
});

/** Adds a new memory at the top of the list. Does nothing if the text is blank. */
export function addMemory(editState: MemoryEditState, text: string): MemoryEditState {
  const content = truncateMemoryContent(text);
  if (!content) return editState;
  const memory = { content, clientMemoryTs: getNextClientMemoryTs(editState.rows) };
  return {
    ...editState,
    rows: [memory, ...editState.rows],
    lastAddedKey: getMemoryRenderKey(memory),
  };
}

export const addDraft = (editState: MemoryEditState): MemoryEditState => ({
  ...addMemory(editState, editState.draft),
  draft: '',
});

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
 * Adds the memories that were loaded during a save. To find them, compares the state on the screen
 * (`current`) with the state before the save (`sent`).
 */
export function addMemoriesLoadedDuringSave(
  saved: MemoryEditState,
  { sent, current }: { sent: MemoryEditState; current: MemoryEditState },
): MemoryEditState {
  const sentKeys = new Set(sent.rows.map(getMemoryRenderKey));
  const loaded = current.rows.filter((item) => !sentKeys.has(getMemoryRenderKey(item)));
  return {
    ...saved,
    rows: mergeMemoryLists(saved.rows, loaded),
    baseline: mergeMemoryLists(saved.baseline, loaded),
  };
}

/**
 * Applies `clean` to the text of each memory and trims the result. Removes memories that are then
 * blank.
 */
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
 * Whether deletions, or changes that are already stored on this device, must still be sent to the
 * server. Ignores new memories if the role exists only on this device, because the server would
 * refuse them.
 */
export function hasUnsentMemoryEdits(
  { rows, removed }: MemoryEditState,
  isRoleOnServer: boolean,
): boolean {
  const isUnsent = ({ id, pendingUpdate }: MemoryItem) =>
    Boolean(pendingUpdate && (id || isRoleOnServer));
  return rows.some(isUnsent) || removed.some(hasMemoryId);
}

export const hasUnsavedMemoryEdits = ({ rows, baseline, draft }: MemoryEditState): boolean =>
  draft.trim() !== '' || memoryListToMemories(rows) !== memoryListToMemories(baseline);
