import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
import type { Contact } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { storeMemoryList } from '@/roles/memorySync';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { hasMemoryChanges, hasUnsentChanges } from './memoryEditing';
import { saveMemories } from './saveMemories';
import { useMemoryEdits } from './useMemoryEdits';

/**
 * Holds the state of the screen with a role's memories. The screen first shows the memories as
 * plain text. When the user starts to edit, each memory becomes a text field.
 */
export function useMemoryEditor(contact: Contact) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const edits = useMemoryEdits(contact);
  const { editing, draft } = edits;
  const { list, reload, isLoading, hasFailed, isLoadingMore, loadMore } = edits.memories;
  const isEditing = editing !== undefined;

  const [isSaving, setIsSaving] = useState(false);
  const isChanged = isEditing && (hasMemoryChanges(editing) || draft.trim() !== '');
  // `leave` closes the screen without asking. If the user leaves in another way while there are
  // unsaved changes, the callback below asks what to do with them.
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

  const isRoleOnServer = Boolean(contact.cid && contact.serverId);
  const canSendAgain = isEditing && hasUnsentChanges(editing, isRoleOnServer);

  async function save(): Promise<void> {
    if (isSaving) return;
    // Also save a text that is still in the field for a new memory, because users expect this.
    const complete = edits.addDraft();
    if (!complete) return;
    setIsSaving(true);
    const { isStillCurrent } = startScreenTask();
    try {
      const result = await saveMemories(contact.id, complete);
      if (result.kind === 'partlySaved') {
        edits.finishPartialSave(complete, result.editing);
        const text = t('已保存到本地，{{count}}条记忆同步失败', { count: result.failureCount });
        // Use the same id as the API client's toasts, so that this toast replaces the errors of the
        // individual requests.
        toast.error(text, API_ERROR_TOAST);
        void reload();
      } else if (result.kind === 'saved') {
        toast.success(t('记忆已保存'), API_ERROR_TOAST);
        if (isStillCurrent()) leave();
      }
    } catch (error) {
      showErrorToast(error, t('保存失败,请稍后重试'));
    } finally {
      setIsSaving(false);
    }
  }

  return {
    list: editing?.rows ?? list,
    isLoading,
    hasFailed,
    isLoadingMore,
    loadMore,
    retry: () => void reload(),

    isEditing,
    isSaving,
    canSave: isChanged || canSendAgain,
    // First store the list, which gives each memory a time. By these times, a later save recognises
    // the memories that were uploaded in the background during the editing.
    start: () => edits.start(storeMemoryList(contact, list)),
    draft,
    writeDraft: edits.setDraft,
    add: () => void edits.addDraft(),
    write: edits.write,
    remove: edits.remove,
    save,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
