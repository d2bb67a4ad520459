import { useEffect, useReducer } from 'react';
import type { Contact } from '@/model';
import { storeRoleMemories } from '@/roles/memorySync';
import { useScreenTaskStarter } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { useExclusiveTask } from '../useExclusiveTask';
import { addDraft, hasUnsavedMemoryEdits, hasUnsentMemoryEdits } from './memoryEditing';
import { memoryEditorReducer, type MemoryEditorAction } from './memoryEditorReducer';
import { saveMemories } from './saveMemories';
import { useMemoryLeaveGuard } from './useMemoryLeaveGuard';
import { useMemoryList } from './useMemoryList';

/**
 * Holds the state of the screen with a role's memories. The screen first shows the memories as
 * plain text. When the user starts to edit, each memory becomes a text field.
 */
export function useMemoryEditor(contact: Contact) {
  const startScreenTask = useScreenTaskStarter();
  const { isBusy: isSaving, run } = useExclusiveTask();
  const [editing, dispatch] = useReducer(memoryEditorReducer, undefined);
  const isEditing = editing !== undefined;
  const memories = useMemoryList(contact, isEditing);
  const { remote } = memories;

  // Add memories that the server returns while the user is editing, such as those of the next page.
  useEffect(() => {
    if (remote) dispatch({ type: 'addServerMemories', remote });
  }, [remote]);

  const hasChanges = isEditing && hasUnsavedMemoryEdits(editing);
  const isRoleOnServer = Boolean(contact.cid && contact.serverId);
  const canSendAgain = isEditing && hasUnsentMemoryEdits(editing, isRoleOnServer);
  const leave = useMemoryLeaveGuard({ hasChanges, isSaving, save });

  /** Saves all changes, and closes the screen if this succeeds. Never rejects. */
  function save(): Promise<void> {
    return run(async () => {
      if (!editing) return;
      const { isStillCurrent } = startScreenTask();
      // Also save text that the user has typed for a new memory but not added yet, because users
      // expect this.
      const sent = addDraft(editing);
      dispatch({ type: 'replace', next: sent });
      const result = await saveMemories(contact.id, sent);
      if (result.kind === 'notSaved') return;
      if (result.failureCount === 0 && isStillCurrent()) {
        leave();
        return;
      }
      // The user stays on the screen, because some changes have failed or another screen is in
      // front. Continue from the saved state, so that the next save sends only what is missing.
      dispatch({ type: 'continueAfterSave', sent, saved: result.editing });
      memories.reload();
    });
  }

  /** Changes the edited memories. Does nothing during a save, whose result would replace the edit. */
  function edit(action: MemoryEditorAction): void {
    if (!isSaving) dispatch(action);
  }

  // These functions stay the same between renders, so that typing re-renders only one row.
  const { write, remove } = useStableCallbacks({
    write: (key: string, text: string) => edit({ type: 'write', key, text }),
    remove: (key: string) => edit({ type: 'remove', key }),
  });

  function start(): void {
    // Store the memories first, which gives each memory a timestamp. If a memory is uploaded while
    // the user is editing, `planMemorySave` uses the timestamp to find the memory's new id.
    const listWithTimestamps = storeRoleMemories(contact, memories.list);
    dispatch({ type: 'start', list: listWithTimestamps });
  }

  function add(): void {
    if (editing) edit({ type: 'replace', next: addDraft(editing) });
  }

  return {
    list: editing?.rows ?? memories.list,
    isLoading: memories.isLoading,
    hasFailed: memories.hasFailed,
    retry: memories.reload,
    isLoadingMore: memories.isLoadingMore,
    loadMore: memories.loadMore,

    isEditing,
    isSaving,
    canSave: hasChanges || canSendAgain,
    start,
    save,
    write,
    remove,
    draft: editing?.draft ?? '',
    writeDraft: (draft: string) => edit({ type: 'writeDraft', draft }),
    add,
    lastAddedKey: editing?.lastAddedKey,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
