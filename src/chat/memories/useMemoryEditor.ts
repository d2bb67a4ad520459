import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { API_TOAST, tellOnce } from '@/core/api';
import type { Contact, MemoryItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { storeMemoryList, type RemoteMemory } from '@/roles/memorySync';
import { useLeaveGuard, useScreenWork } from '@/ui/kit';
import {
  addMemory,
  changeMemory,
  hasChanges,
  removeMemory,
  startEditing,
  takeServerMemories,
  type MemoryEditing,
} from './memoryEditing';
import { isNamed } from './memoryNames';
import { saveMemories } from './saveMemories';
import { useMemoryList } from './useMemoryList';

/** A role's memories, to be read and, once the user has asked for it, edited. */
export function useMemoryEditor(contact: Contact) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const [editing, setEditing] = useState<MemoryEditing>();
  /** The new memory, as long as it has not joined the others. */
  const [draft, setDraft] = useState('');
  const [isSaving, setIsSaving] = useState(false);
  const { list, remote, reload, ...pages } = useMemoryList(contact, editing !== undefined);

  // They stay the same, so that a letter draws one row anew and not all.
  const changes = useMemo(() => {
    const change = (update: (current: MemoryEditing) => MemoryEditing) =>
      setEditing((current) => current && update(current));
    return {
      write: (key: string, text: string) => change((current) => changeMemory(current, key, text)),
      remove: (key: string) => change((current) => removeMemory(current, key)),
    };
  }, []);

  const [taken, setTaken] = useState<RemoteMemory[]>();
  if (editing && remote && remote !== taken) {
    setTaken(remote);
    setEditing(takeServerMemories(editing, remote));
  }

  const isChanged = editing !== undefined && (hasChanges(editing) || draft.trim() !== '');
  const leave = useLeaveGuard(isSaving || isChanged, (leaveNow) => {
    if (isSaving) return void toast(t('正在保存...'), { id: 'saving' });
    showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
      { text: t('放弃修改'), style: 'destructive', onPress: leaveNow },
      { text: t('取消'), style: 'cancel' },
      { text: t('保存'), onPress: () => void save() },
    ]);
  });

  // What is new here has nowhere to go as long as the server does not know the role.
  const canSend = ({ id, pendingUpdate }: MemoryItem) =>
    pendingUpdate && (id || (contact.cid && contact.serverId));

  /** Answers the memories with the new one among them. */
  function add(): MemoryEditing | undefined {
    const next = editing && addMemory(editing, draft);
    setEditing(next);
    setDraft('');
    return next;
  }

  async function save(): Promise<void> {
    if (isSaving) return;
    // Whoever saves means the words that still stand in the field, too.
    const complete = add();
    if (!complete) return;
    setIsSaving(true);
    const { isHere } = begin();
    try {
      const result = await saveMemories(contact.id, complete);
      if (!result) return;
      // What is said now takes the place of a failure before it.
      if (result.failureCount > 0) {
        setEditing(result.editing);
        const words = t('已保存到本地，{{count}}条记忆同步失败', { count: result.failureCount });
        toast.error(words, API_TOAST);
        void reload();
        return;
      }
      toast.success(t('记忆已保存'), API_TOAST);
      if (isHere()) leave();
    } catch (error) {
      tellOnce(error, t('保存失败,请稍后重试'));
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
      (isChanged || editing.rows.some(canSend) || editing.removed.some(isNamed)),
    // The background upload goes by the times that the rows have.
    start: () => setEditing(startEditing(storeMemoryList(contact, list))),
    draft,
    writeDraft: setDraft,
    add: () => void add(),
    ...changes,
    save,
  };
}

export type MemoryEditor = ReturnType<typeof useMemoryEditor>;
