import { useMemo, useState } from 'react';
import type { Contact } from '@/model';
import type { RemoteMemory } from '@/roles/memorySync';
import {
  addMemory,
  addServerMemories,
  changeMemoryText,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';
import { useMemoryList } from './useMemoryList';

/**
 * Holds a role's memories and the user's changes to them. `editing` is undefined until the user
 * starts to edit. The caller then sets it with `setEditing`.
 */
export function useMemoryEdits(contact: Contact) {
  const [editing, setEditing] = useState<MemoryEditState>();
  /** The text in the field for a new memory. */
  const [draft, setDraft] = useState('');
  const { remote, ...memories } = useMemoryList(contact, editing !== undefined);

  // Add memories that the server has returned while the user is editing, such as those of the next
  // page. Setting the state here makes React render again before it shows anything.
  const [mergedMemories, setMergedMemories] = useState<RemoteMemory[]>();
  if (editing && remote && remote !== mergedMemories) {
    setMergedMemories(remote);
    setEditing(addServerMemories(editing, remote));
  }

  // These functions stay the same between renders, so that typing re-renders only one row.
  const { write, remove } = useMemo(() => {
    const change = (update: (current: MemoryEditState) => MemoryEditState) =>
      setEditing((current) => current && update(current));
    return {
      write: (key: string, text: string) =>
        change((current) => changeMemoryText(current, key, text)),
      remove: (key: string) => change((current) => removeMemory(current, key)),
    };
  }, []);

  /**
   * Adds the text in the field for a new memory to the list. Returns the new state, since `editing`
   * changes only with the next render. Returns undefined if the user is not editing.
   */
  function addDraft(): MemoryEditState | undefined {
    if (!editing) return undefined;
    const next = addMemory(editing, draft);
    setEditing(next);
    setDraft('');
    return next;
  }

  return { memories, editing, setEditing, draft, setDraft, write, remove, addDraft };
}
