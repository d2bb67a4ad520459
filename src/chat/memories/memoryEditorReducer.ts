import type { MemoryItem } from '@/model';
import type { RemoteMemory } from '@/roles/memorySync';
import {
  addMemoriesLoadedDuringSave,
  changeMemoryText,
  createMemoryEditState,
  mergeFetchedMemoriesIntoEditor,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';

export type MemoryEditorAction =
  | { type: 'start'; list: MemoryItem[] }
  | { type: 'write'; key: string; text: string }
  | { type: 'remove'; key: string }
  | { type: 'writeDraft'; draft: string }
  | { type: 'replace'; next: MemoryEditState }
  | { type: 'addServerMemories'; remote: RemoteMemory[] }
  /**
   * Replaces the state with `saved`, and adds memories that were loaded during the save. `sent` is
   * the state before the save.
   */
  | { type: 'continueAfterSave'; sent: MemoryEditState; saved: MemoryEditState };

/**
 * Applies an action to the edited memories. The state is undefined until the user starts to edit.
 */
export function memoryEditorReducer(
  editing: MemoryEditState | undefined,
  action: MemoryEditorAction,
): MemoryEditState | undefined {
  if (action.type === 'start') return createMemoryEditState(action.list);
  if (!editing) return undefined;
  switch (action.type) {
    case 'write':
      return changeMemoryText(editing, action.key, action.text);
    case 'remove':
      return removeMemory(editing, action.key);
    case 'writeDraft':
      return { ...editing, draft: action.draft };
    case 'replace':
      return action.next;
    case 'addServerMemories':
      return mergeFetchedMemoriesIntoEditor(editing, action.remote);
    case 'continueAfterSave':
      return addMemoriesLoadedDuringSave(action.saved, { sent: action.sent, current: editing });
  }
}
