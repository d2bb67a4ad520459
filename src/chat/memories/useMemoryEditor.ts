import { useEffect, useReducer } from 'react';
import { i18n } from '@/core/i18n';
import type { Contact } from '@/model';
import { showAlert } from '@/platform/alert';
import { storeRoleMemories } from '@/roles/memorySync';
import { useSaveAndLeave } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { addDraft, hasUnsavedMemoryEdits, hasUnsentMemoryEdits } from './memoryEditing';
import { memoryEditorReducer, type MemoryEditorAction } from './memoryEditorReducer';
import { saveMemories } from './saveMemories';
import { useMemoryList } from './useMemoryList';

/** Asks a user who leaves the screen with unsaved memories what to do. */
const askToSaveMemories = ({ save, leave }: { save: () => unknown; leave: () => void }): void =>
  showAlert(i18n.t('未保存的修改'), i18n.t('您有未保存的修改，是否保存？'), [
    { text: i18n.t('放弃修改'), style: 'destructive', onPress: leave },
    { text: i18n.t('取消'), style: 'cancel' },
    { text: i18n.t('保存'), onPress: () => void save() },
  ]);

/**
 * Holds the state of the screen with a role's memories. The screen first shows the memories as
 * plain text. When the user starts to edit, each memory becomes a text field.
 */
export function useMemoryEditor(contact: Contact) {
  const [editing, dispatch] = useReducer(memoryEditorReducer, undefined);
  const isEditing = editing !== undefined;
  const { list, serverMemories, ...loading } = useMemoryList(contact, isEditing);

  // Add memories that the server returns while the user is editing, such as those of the next page.
  useEffect(() => {
    if (serverMemories) dispatch({ type: 'addServerMemories', remote: serverMemories });
  }, [serverMemories]);

  /**
   * Saves all changes on this device and on the server. Resolves to whether this was successful.
   * Never rejects.
   */
  async function saveAll(): Promise<boolean> {
    if (!editing) return false;
    // Also save text that the user has typed for a new memory but not added yet, because users
    // expect this.
    const sent = addDraft(editing);
    dispatch({ type: 'replace', next: sent });
    const result = await saveMemories(contact.id, sent);
    if (result.kind === 'notSaved') return false;
    // Continue from the saved state, so that the next save sends only what is missing.
    dispatch({ type: 'continueAfterSave', sent, saved: result.editing });
    if (result.failureCount > 0) loading.reload();
    return result.failureCount === 0;
  }

  // `write` and `remove` must be stable, so that typing re-renders only one row. `save` must always
  // call the latest `saveAll`, to include memories that are loaded while an alert asks the user
  // whether to save.
  const { save, write, remove } = useStableCallbacks({
    save: saveAll,
    write: (key: string, text: string) => edit({ type: 'write', key, text }),
    remove: (key: string) => edit({ type: 'remove', key }),
  });

  const hasChanges = isEditing && hasUnsavedMemoryEdits(editing);
  const isRoleOnServer = Boolean(contact.cid && contact.serverId);
  const canSendAgain = isEditing && hasUnsentMemoryEdits(editing, isRoleOnServer);
  const { isSaving, saveAndLeave } = useSaveAndLeave({ hasChanges, save, ask: askToSaveMemories });

  /** Changes the edited memories. Does nothing during a save, whose result would replace the edit. */
  function edit(action: MemoryEditorAction): void {
    if (!isSaving) dispatch(action);
  }

  return {
    ...loading,
    list: editing?.rows ?? list,
    isEditing,
    isSaving,
    canSave: hasChanges || canSendAgain,
    start(): void {
      // Store the memories first, which gives each memory a timestamp. If a memory is uploaded
      // while the user is editing, `planMemorySave` uses the timestamp to find its new id.
      const listWithTimestamps = storeRoleMemories(contact, list);
      dispatch({ type: 'start', list: listWithTimestamps });
    },
    save: saveAndLeave,
    write,
    remove,
    draft: editing?.draft ?? '',
    writeDraft: (draft: string) => edit({ type: 'writeDraft', draft }),
    add(): void {
      if (editing) edit({ type: 'replace', next: addDraft(editing) });
    },
    lastAddedKey: editing?.lastAddedKey,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
