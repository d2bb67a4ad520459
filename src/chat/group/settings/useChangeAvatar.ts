import { useRef, useState } from 'react';
import { tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { confirmAvatarUploadForAudit, pickImg, PICKING_TOAST, useAudit } from '@/core/moderation';
import { getGroupById } from '@/core/state';
import { toast } from '@/platform/toast';
import { useLeaveGuard } from '@/ui/kit';
import { changeGroupAtOnce } from '../records/changeGroupAtOnce';
import { updateGroupAvatar } from '../records/groupApi';

const stay = () => undefined;

async function save(groupId: string, avatar: string): Promise<void> {
  const signal = getSessionSignal();
  const cid = getGroupById(groupId)?.cid;
  const send = async () => {
    if (cid) await updateGroupAvatar(cid, avatar);
  };
  try {
    const isSaved = await changeGroupAtOnce(groupId, { avatar, avatarAuditRejected: false }, send);
    if (isSaved) toast.success(i18n.t('切换成功'), PICKING_TOAST);
    else if (signal.aborted) toast.dismiss(PICKING_TOAST.id);
  } catch (error) {
    toast.dismiss(PICKING_TOAST.id);
    logger.warning('[group] update group avatar failed', error);
    tellOnce(error, i18n.t('更换失败，请稍后重试'));
  }
}

/** Lets the user choose another picture for a group. The user stays until it is uploaded. */
export function useChangeAvatar(groupId: string): () => Promise<void> {
  const { isAuditAndroid } = useAudit();
  const [isBusy, setIsBusy] = useState(false);
  const isChoosing = useRef(false);
  useLeaveGuard(isBusy, stay);

  const change = async () => {
    if (isAuditAndroid && !(await confirmAvatarUploadForAudit())) return;
    const signal = getSessionSignal();
    setIsBusy(true);
    try {
      const avatar = await pickImg({ aspect: [1, 1] });
      if (!avatar || signal.aborted) return;
      void save(groupId, avatar);
    } catch {
      if (!signal.aborted) toast.error(i18n.t('图片处理失败，请重试'), PICKING_TOAST);
    } finally {
      setIsBusy(false);
    }
  };

  return async () => {
    if (isChoosing.current) return;
    isChoosing.current = true;
    await change().finally(() => {
      isChoosing.current = false;
    });
  };
}
