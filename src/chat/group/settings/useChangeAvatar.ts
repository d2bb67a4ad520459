import { useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { startSessionWork } from '@/core/events';
import { i18n } from '@/core/i18n';
import { confirmAvatarUploadForAudit, pickImg, useAudit } from '@/core/moderation';
import { getGroupById } from '@/core/state';
import { toast } from '@/platform/toast';
import { useLeaveGuard } from '@/ui/kit';
import { changeGroup } from '../records/changeGroup';
import { updateGroupAvatar } from '../records/groupApi';

const stay = () => undefined;

/** Lets the user choose another picture for a group. The user stays until it is uploaded. */
export function useChangeAvatar(groupId: string): () => Promise<void> {
  const { isAuditAndroid } = useAudit();
  const [isBusy, setIsBusy] = useState(false);
  const isChoosing = useRef(false);
  useLeaveGuard(isBusy, stay);

  const change = async () => {
    if (isAuditAndroid && !(await confirmAvatarUploadForAudit())) return;
    const { isOutlived } = startSessionWork();
    setIsBusy(true);
    try {
      const avatar = await pickImg({ aspect: [1, 1] });
      if (!avatar || isOutlived()) return;
      changeGroup(groupId, { avatar, avatarAuditRejected: false, updatedAt: Date.now() });
      const cid = getGroupById(groupId)?.cid;
      if (!cid) return;
      updateGroupAvatar(cid, avatar).catch((error: unknown) =>
        logger.warning('[group] update group avatar failed', error),
      );
    } catch {
      // In place of the toast that says the picture is loading.
      if (!isOutlived()) toast.error(i18n.t('图片处理失败，请重试'), { id: 'checkImage' });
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
