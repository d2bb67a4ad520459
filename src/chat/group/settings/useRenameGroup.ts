import { useRef, useState } from 'react';
import { tellOnce } from '@/core/api';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkText } from '@/core/moderation';
import { getGroupById } from '@/core/state';
import { toast } from '@/platform/toast';
import { changeGroup } from '../records/changeGroup';
import { renameGroup } from '../records/groupApi';

/** Gives a group another name, first on the server. The user is told how it went. */
export function useRenameGroup(groupId: string, onFailure: (name: string) => void) {
  const [isSaving, setIsSaving] = useState(false);
  const isAtWork = useRef(false);

  const save = async (name: string): Promise<boolean> => {
    const { isOutlived } = startSessionWork();
    try {
      const { isApproved } = await checkText(name, 'NICKNAME_INPUT');
      if (isOutlived()) return true;
      if (!isApproved) {
        toast.error(i18n.t('群名称需要调整'));
        return false;
      }
      const cid = getGroupById(groupId)?.cid;
      if (cid) await renameGroup(cid, name);
      if (isOutlived()) return true;
    } catch (error) {
      if (isOutlived()) return true;
      tellOnce(error, i18n.t('更换失败，请稍后重试'));
      return false;
    }
    changeGroup(groupId, { name, updatedAt: Date.now() });
    toast.success(i18n.t('保存成功'));
    return true;
  };

  const rename = async (name: string): Promise<void> => {
    // The button and the return key may both be pressed.
    if (isAtWork.current) return;
    isAtWork.current = true;
    setIsSaving(true);
    const isDone = await save(name);
    isAtWork.current = false;
    setIsSaving(false);
    if (!isDone) onFailure(name);
  };

  return { isSaving, rename };
}
