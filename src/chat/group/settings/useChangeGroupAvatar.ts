import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { confirmAvatarUploadForAudit, pickAndSaveImage, useAudit } from '@/core/moderation';
import { getGroupById } from '@/core/state';
import { toast } from '@/platform/toast';
import { useLeaveGuard } from '@/ui/kit';
import { changeGroupOptimistically } from '../records/changeGroupOptimistically';
import { updateGroupAvatar } from '../records/groupApi';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';

/**
 * Returns a function that lets the user choose an image as the group's avatar. The user cannot
 * leave the screen until the image is uploaded. The function never rejects, and shows failures to
 * the user.
 */
export function useChangeGroupAvatar(groupId: string): () => Promise<void> {
  const { isAuditAndroid } = useAudit();
  const { isBusy, run } = useExclusiveTask();
  useLeaveGuard(isBusy);

  const change = async () => {
    const signal = getSessionSignal();
    if (isAuditAndroid) {
      const hasConsent = await confirmAvatarUploadForAudit();
      if (!hasConsent || signal.aborted) return;
    }
    await pickAndSaveImage({
      aspect: [1, 1],
      // Do not await this request, so that the user can already leave the screen.
      save: (avatar) => void saveAvatar(groupId, avatar),
      errorText: '图片处理失败，请重试',
    });
  };
  return () => run(change);
}

/**
 * Shows the uploaded image as the group's avatar immediately. If the server refuses the new avatar,
 * restores the old one. Shows the result in a toast. Never rejects.
 */
async function saveAvatar(groupId: string, avatar: string): Promise<void> {
  const cid = getGroupById(groupId)?.cid;
  const send = async () => {
    if (cid) await updateGroupAvatar(cid, avatar);
  };
  try {
    const changes = { avatar, avatarAuditRejected: false };
    const result = await changeGroupOptimistically(groupId, changes, send);
    if (result === 'saved') toast.success(i18n.t('切换成功'));
  } catch (error) {
    logger.warning('[group] update group avatar failed', error);
    showErrorToast(error, i18n.t('更换失败，请稍后重试'));
  }
}
