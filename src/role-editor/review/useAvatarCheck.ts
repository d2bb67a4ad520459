import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { MetadataFreeImageUri } from '@/platform/images';
import { toast } from '@/platform/toast';
import { useStableCallbacks } from '@/ui/kit/useStableCallbacks';
import { uploadRoleImage } from './uploadRoleImage';

const AVATAR_CHECK_TOAST = { id: 'checkImage' };

/**
 * Uploads a new avatar, which the server checks, and shows the result in a toast. Ignores the
 * result if the user picks another avatar or closes the screen during the check.
 */
export function useAvatarCheck(onAccepted: (avatarUrl: string) => void) {
  const { t } = useTranslation();
  // Call the newest `onAccepted`, because the form may change during the check.
  const callbacks = useStableCallbacks({ onAccepted });
  /**
   * The check of the avatar that was picked last, or undefined if no check is running. Resolves to
   * whether the avatar is accepted.
   */
  const runningCheck = useRef<Promise<boolean>>(undefined);

  useEffect(
    () => () => {
      if (runningCheck.current) toast.dismiss(AVATAR_CHECK_TOAST.id);
      runningCheck.current = undefined;
    },
    [],
  );

  const startAvatarCheck = (uri: MetadataFreeImageUri): void => {
    toast.loading(t('加载中...'), AVATAR_CHECK_TOAST);
    const check = uploadRoleImage(uri, 'Failed to check role avatar:').then((result) => {
      const isOutdated = runningCheck.current !== check;
      if (isOutdated) return false;
      runningCheck.current = undefined;
      switch (result.kind) {
        case 'accepted':
          callbacks.onAccepted(result.url);
          toast.success(t('切换成功'), AVATAR_CHECK_TOAST);
          return true;
        case 'refused':
          toast.error(t('图片包含敏感内容，请重新选择'), AVATAR_CHECK_TOAST);
          return false;
        case 'failed':
          toast.error(t('图片处理失败，请重试'), AVATAR_CHECK_TOAST);
          return false;
      }
    });
    runningCheck.current = check;
  };

  return { startAvatarCheck, getRunningAvatarCheck: () => runningCheck.current };
}
