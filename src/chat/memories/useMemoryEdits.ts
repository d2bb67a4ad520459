import { useMemo, useState } from 'react';
import type { Contact, MemoryItem } from '@/model';
import type { RemoteMemory } from '@/roles/memorySync';
import {
  addMemoriesLoadedDuringSave,
  addMemory,
  addServerMemories,
  changeMemoryText,
  createMemoryEditState,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';
import { useMemoryList } from './useMemoryList';

interface MemoryEdits {
  editing: MemoryEditState;
  /**
   * The server's memories that were already added to `editing`. Both are in one state object, so
   * that React cannot restore an older `editing` without this field.
   */
  mergedMemories?: RemoteMemory[];
}

/**
 * Holds a role's memories and the user's changes to them. `editing` is undefined until the user
 * starts to edit.
 */
export function useMemoryEdits(contact: Contact) {
  const [edits, setEdits] = useState<MemoryEdits>();
  const editing = edits?.editing;
  /** The text in the field for a new memory. */
  const [draft, setDraft] = useState('');
  const { remote, ...memories } = useMemoryList(contact, editing !== undefined);

  // Add memories that the server has returned while the user is editing, such as those of the next
  // page. Setting the state here makes React render again before it shows anything.
  if (edits && remote && remote !== edits.mergedMemories) {
    setEdits({ editing: addServerMemories(edits.editing, remote), mergedMemories: remote });
  }

  // These functions stay the same between renders, so that typing re-renders only one row.
  const {
    write,
    remove,
    finishPartialSave: showPartialSave,
  } = useMemo(() => {
    const change = (update: (current: MemoryEditState) => MemoryEditState) =>
      setEdits((current) => current && { ...current, editing: update(current.editing) });
    return {
      write: (key: string, text: string) =>
        change((current) => changeMemoryText(current, key, text)),
      remove: (key: string) => change((current) => removeMemory(current, key)),
      /**
       * Shows what is left to do after only a part of the changes was saved. `sent` is the state
       * when the save began, and `saved` is its result.
       */
      finishPartialSave: (sent: MemoryEditState, saved: MemoryEditState) =>
        change((current) => addMemoriesLoadedDuringSave(saved, { sent, current })),
    };
  }, []);

  /**
   * Adds the text in the field for a new memory to the list. Returns the new state, since `editing`
   * changes only with the next render. Returns undefined if the user is not editing.
   */
  function addDraft(): MemoryEditState | undefined {
    if (!edits) return undefined;
    const next = addMemory(edits.editing, draft);
    setEdits({ ...edits, editing: next });
    setDraft('');
    return next;
  }

  const start = (list: MemoryItem[]) => setEdits({ editing: createMemoryEditState(list) });

  return {
    memories,
    editing,
    start,
    draft,
    setDraft,
    write,
    remove,
    addDraft,
    finishPartialSave: showPartialSave,
  };
}
