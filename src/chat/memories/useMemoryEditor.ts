import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_ERROR_TOAST, showErrorToast } from '@/core/api';
import type { Contact, MemoryItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { storeMemoryList, type RemoteMemory } from '@/roles/memorySync';
import { useLeaveGuard, useScreenTask } from '@/ui/kit';
import {
  addMemory,
  addServerMemories,
  changeMemoryText,
  createMemoryEditState,
  hasMemoryChanges,
  removeMemory,
  type MemoryEditState,
} from './memoryEditing';
import { hasMemoryId } from './memoryIds';
import { saveMemories } from './saveMemories';
import { useMemoryList } from './useMemoryList';

/**
 * Holds the state of the screen with a role's memories. The screen first shows the memories as
 * plain text. When the user starts to edit, each memory becomes a text field.
 */
export function useMemoryEditor(contact: Contact) {
  const { t } = useTranslation();
  const begin = useScreenTask();
  const [editing, setEditing] = useState<MemoryEditState>();
  /** The text in the field for a new memory. */
  const [draft, setDraft] = useState('');
  const [isSaving, setIsSaving] = useState(false);
  const { list, remote, reload, ...pages } = useMemoryList(contact, editing !== undefined);

  // These functions stay the same between renders, so that typing re-renders only one row.
  const changes = useMemo(() => {
    const change = (update: (current: MemoryEditState) => MemoryEditState) =>
      setEditing((current) => current && update(current));
    return {
      write: (key: string, text: string) =>
        change((current) => changeMemoryText(current, key, text)),
      remove: (key: string) => change((current) => removeMemory(current, key)),
    };
  }, []);

  // While the user is editing, add memories that the server returns, such as those of the next
  // page.
  const [mergedRemote, setMergedRemote] = useState<RemoteMemory[]>();
  if (editing && remote && remote !== mergedRemote) {
    setMergedRemote(remote);
    setEditing(addServerMemories(editing, remote));
  }

  const isChanged = editing !== undefined && (hasMemoryChanges(editing) || draft.trim() !== '');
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

  // The server accepts new memories only for roles that exist on the server.
  const isRoleOnServer = Boolean(contact.cid && contact.serverId);
  const canSend = ({ id, pendingUpdate }: MemoryItem) =>
    Boolean(pendingUpdate && (id || isRoleOnServer));

  /**
   * Moves the text in the field for a new memory to the list. Returns the new state, because
   * `editing` only changes with the next render.
   */
  function addDraft(current: MemoryEditState): MemoryEditState {
    const next = addMemory(current, draft);
    setEditing(next);
    setDraft('');
    return next;
  }

  async function save(): Promise<void> {
    if (isSaving || !editing) return;
    // Also save a text that is still in the field for a new memory, because users expect this.
    const complete = addDraft(editing);
    setIsSaving(true);
    const { isStillCurrent } = begin();
    try {
      const result = await saveMemories(contact.id, complete);
      if (result.kind === 'partlySaved') {
        setEditing(result.editing);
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
    ...pages,
    retry: () => void reload(),
    list: editing?.rows ?? list,
    isEditing: editing !== undefined,
    isSaving,
    canSave:
      editing !== undefined &&
      (isChanged || editing.rows.some(canSend) || editing.removed.some(hasMemoryId)),
    // Store the list before the editing starts, because this gives each memory a time. When the
    // user saves, the times identify memories that were uploaded in the background.
    start: () => setEditing(createMemoryEditState(storeMemoryList(contact, list))),
    draft,
    writeDraft: setDraft,
    add() {
      if (editing) addDraft(editing);
    },
    ...changes,
    save,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
