import { useEffect, useReducer, useState } from 'react';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { Contact, MemoryItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { storeRoleMemories, type RemoteMemory } from '@/roles/memorySync';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { useExclusiveTask } from '../useExclusiveTask';
import {
  addMemory,
  changeMemoryText,
  createMemoryEditState,
  hasUnsavedMemoryEdits,
  hasUnsentMemoryEdits,
  mergeEditWithNewlyLoadedMemories,
  mergeFetchedMemoriesIntoEditor,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';
import { saveMemories, type SaveMemoriesResult } from './saveMemories';
import { useMemoryList } from './useMemoryList';

type EditAction =
  | { type: 'start'; list: MemoryItem[] }
  | { type: 'write'; key: string; text: string }
  | { type: 'remove'; key: string }
  | { type: 'addServerMemories'; remote: RemoteMemory[] }
  /**
   * Replaces the state with `next`, a changed copy of `before`. Memories that were loaded in the
   * meantime are missing from `next`, so they are added.
   */
  | { type: 'replace'; before: MemoryEditState; next: MemoryEditState };

/**
 * Applies an action to the edited memories. The state is undefined until the user starts to edit.
 */
function memoryEditorReducer(
  editing: MemoryEditState | undefined,
  action: EditAction,
): MemoryEditState | undefined {
  if (action.type === 'start') return createMemoryEditState(action.list);
  if (!editing) return undefined;
  switch (action.type) {
    case 'write':
      return changeMemoryText(editing, action.key, action.text);
    case 'remove':
      return removeMemory(editing, action.key);
    case 'addServerMemories':
      return mergeFetchedMemoriesIntoEditor(editing, action.remote);
    case 'replace':
      return mergeEditWithNewlyLoadedMemories(editing, action);
  }
}

/** Never rejects. */
async function saveMemoriesAndShowResult(
  roleId: string,
  editing: MemoryEditState,
): Promise<SaveMemoriesResult | { kind: 'failed' }> {
  try {
    const result = await saveMemories(roleId, editing);
    // Use the same toast id as the API client, so that the result replaces the error toasts of the
    // individual requests.
    if (result.kind === 'saved') toast.success(i18n.t('记忆已保存'), API_ERROR_TOAST);
    if (result.kind === 'partlySaved') {
      const { failureCount: count } = result;
      toast.error(i18n.t('已保存到本地，{{count}}条记忆同步失败', { count }), API_ERROR_TOAST);
    }
    return result;
  } catch (error) {
    showErrorToast(error, i18n.t('保存失败,请稍后重试'));
    return { kind: 'failed' };
  }
}

/**
 * Holds the state of the screen with a role's memories. The screen first shows the memories as
 * plain text. When the user starts to edit, each memory becomes a text field.
 */
export function useMemoryEditor(contact: Contact) {
  const startScreenTask = useScreenTaskStarter();
  const { isBusy: isSaving, run } = useExclusiveTask();
  const [editing, dispatch] = useReducer(memoryEditorReducer, undefined);
  /** The text in the field for a new memory. */
  const [draft, setDraft] = useState('');
  const isEditing = editing !== undefined;
  const { list, remote, reload, ...loading } = useMemoryList(contact, isEditing);

  // Add memories that the server returns while the user is editing, such as those of the next page.
  useEffect(() => {
    if (isEditing && remote) dispatch({ type: 'addServerMemories', remote });
  }, [isEditing, remote]);

  const isChanged = isEditing && (hasUnsavedMemoryEdits(editing) || draft.trim() !== '');
  const isRoleOnServer = Boolean(contact.cid && contact.serverId);
  const canSendAgain = isEditing && hasUnsentMemoryEdits(editing, isRoleOnServer);
  // If the user leaves the screen while there are unsaved changes, ask whether to save them.
  // `leave` closes the screen without this question, after the changes were saved.
  const leave = useLeaveGuard(isSaving || isChanged, (leaveNow) => {
    if (isSaving) {
      toast(i18n.t('正在保存...'), { id: 'saving' });
      return;
    }
    showAlert(i18n.t('未保存的修改'), i18n.t('您有未保存的修改，是否保存？'), [
      { text: i18n.t('放弃修改'), style: 'destructive', onPress: leaveNow },
      { text: i18n.t('取消'), style: 'cancel' },
      { text: i18n.t('保存'), onPress: () => void save() },
    ]);
  });

  /**
   * Adds the text in the field for a new memory to the list. Returns the new state, because
   * `editing` still contains the old state until the next render.
   */
  function addDraft(): MemoryEditState | undefined {
    if (!editing) return undefined;
    const next = addMemory(editing, draft);
    dispatch({ type: 'replace', before: editing, next });
    setDraft('');
    return next;
  }

  /** Saves all changes. Does nothing while an earlier save is in progress. Never rejects. */
  function save(): Promise<void> {
    return run(async () => {
      // Also save a text that is still in the field for a new memory, because users expect this.
      const sent = addDraft();
      if (!sent) return;
      const { isStillCurrent } = startScreenTask();
      const result = await saveMemoriesAndShowResult(contact.id, sent);
      if (result.kind === 'saved' && isStillCurrent()) leave();
      if (result.kind === 'partlySaved') {
        // Continue with the changes that the server has not accepted, so that the next save sends
        // them again.
        dispatch({ type: 'replace', before: sent, next: result.editing });
        void reload();
      }
    });
  }

  // Ignore edits during a save, whose result would replace them. These functions stay the same
  // between renders, so that typing re-renders only one row.
  const { write, remove, writeDraft } = useStableCallbacks({
    write(key: string, text: string): void {
      if (!isSaving) dispatch({ type: 'write', key, text });
    },
    remove(key: string): void {
      if (!isSaving) dispatch({ type: 'remove', key });
    },
    writeDraft(text: string): void {
      if (!isSaving) setDraft(text);
    },
  });

  function start(): void {
    // Store the memories first, which gives each memory a timestamp. If a memory is uploaded while
    // the user is editing, `planMemorySave` uses the timestamp to find the memory's new id.
    const listWithTimestamps = storeRoleMemories(contact, list);
    dispatch({ type: 'start', list: listWithTimestamps });
  }

  return {
    ...loading,
    list: editing?.rows ?? list,
    retry: () => void reload(),

    isEditing,
    isSaving,
    canSave: isChanged || canSendAgain,
    start,
    draft,
    writeDraft,
    add: () => void addDraft(),
    write,
    remove,
    save,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
