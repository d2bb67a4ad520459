import { useCallback, useEffect, useReducer, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
import type { Contact, MemoryItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { storeRoleMemories, type RemoteMemory } from '@/roles/memorySync';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '../useExclusiveTask';
import {
  addMemory,
  changeMemoryText,
  createMemoryEditState,
  hasUnsavedMemoryEdits,
  hasUnsentChanges,
  mergeEditWithNewlyLoadedMemories,
  mergeFetchedMemoriesIntoEditor,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';
import { saveMemories } from './saveMemories';
import { useMemoryList } from './useMemoryList';

type EditAction =
  | { type: 'start'; list: MemoryItem[] }
  | { type: 'write'; key: string; text: string }
  | { type: 'remove'; key: string }
  | { type: 'addServerMemories'; remote: RemoteMemory[] }
  /**
   * Replaces the state by `next`, a changed copy of `before`. Memories that were loaded in the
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

/**
 * Holds the state of the screen with a role's memories. The screen first shows the memories as
 * plain text. When the user starts to edit, each memory becomes a text field.
 */
export function useMemoryEditor(contact: Contact) {
  const { t } = useTranslation();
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

  // `write` and `remove` stay the same between renders, so that typing re-renders only one row.
  const write = useCallback(
    (key: string, text: string) => dispatch({ type: 'write', key, text }),
    [],
  );
  const remove = useCallback((key: string) => dispatch({ type: 'remove', key }), []);

  const isChanged = isEditing && (hasUnsavedMemoryEdits(editing) || draft.trim() !== '');
  const isRoleOnServer = Boolean(contact.cid && contact.serverId);
  const canSendAgain = isEditing && hasUnsentChanges(editing, isRoleOnServer);
  // If the user leaves the screen while there are unsaved changes, ask whether to save them.
  // `leave` closes the screen without this question, after the changes were saved.
  const leave = useLeaveGuard(isSaving || isChanged, (leaveNow) => {
    if (isSaving) {
      toast(t('正在保存...'), { id: 'saving' });
      return;
    }
    showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
      { text: t('放弃修改'), style: 'destructive', onPress: leaveNow },
      { text: t('取消'), style: 'cancel' },
      { text: t('保存'), onPress: () => void save() },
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

  async function saveAndLeave(): Promise<void> {
    // Also save a text that is still in the field for a new memory, because users expect this.
    const sent = addDraft();
    if (!sent) return;
    const { isStillCurrent } = startScreenTask();
    try {
      const result = await saveMemories(contact.id, sent);
      // Use the same toast id as the API client, so that the result replaces the error toasts of
      // the individual requests.
      switch (result.kind) {
        case 'saved':
          toast.success(t('记忆已保存'), API_ERROR_TOAST);
          if (isStillCurrent()) leave();
          break;
        case 'partlySaved': {
          // Continue with the stored memories. `result.editing` also lists the deletions that the
          // server has not accepted, so that the next save sends them again.
          dispatch({ type: 'replace', before: sent, next: result.editing });
          const text = t('已保存到本地，{{count}}条记忆同步失败', { count: result.failureCount });
          toast.error(text, API_ERROR_TOAST);
          void reload();
          break;
        }
        case 'refused':
        case 'cancelled':
          // Show nothing. After "refused", `saveMemories` has already shown the reason. After
          // "cancelled", the role was deleted or the user has signed out.
          break;
      }
    } catch (error) {
      showErrorToast(error, t('保存失败,请稍后重试'));
    }
  }

  /** Saves all changes. Does nothing while an earlier save is in progress. Never rejects. */
  function save(): Promise<void> {
    return run(saveAndLeave);
  }

  return {
    ...loading,
    list: editing?.rows ?? list,
    retry: () => void reload(),

    isEditing,
    isSaving,
    canSave: isChanged || canSendAgain,
    // `storeRoleMemories` gives each memory a timestamp. When the user saves the list, the app needs
    // the timestamps to recognise memories that were uploaded in the meantime.
    start: () => dispatch({ type: 'start', list: storeRoleMemories(contact, list) }),
    draft,
    writeDraft: setDraft,
    add: () => void addDraft(),
    write,
    remove,
    save,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
