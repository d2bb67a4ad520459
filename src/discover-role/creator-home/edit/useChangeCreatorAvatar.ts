import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal } from '@/core/events';
import { IMAGE_UPLOAD_TOAST_OPTIONS, pickImageOrShowError } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { useCreatorProfile } from '@/roles/creators';

/**
 * Returns a function that lets the creator choose a new avatar and saves it. The function never
 * rejects.
 */
export function useChangeCreatorAvatar(): () => Promise<void> {
  const { t } = useTranslation();
  const { update } = useCreatorProfile();
  const isBusy = useRef(false);

  return async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    const signal = getSessionSignal();
    const errorText = '更新失败，请重试';
    try {
      const avatar = await pickImageOrShowError({ aspect: [1, 1], errorText });
      // Do nothing if the user has signed out while choosing the image.
      if (!avatar || signal.aborted) return;
      await update({ avatar });
      toast.success(t('切换成功'), IMAGE_UPLOAD_TOAST_OPTIONS);
    } catch {
      if (!signal.aborted) toast.error(t(errorText), IMAGE_UPLOAD_TOAST_OPTIONS);
      else toast.dismiss(IMAGE_UPLOAD_TOAST_OPTIONS.id);
    } finally {
      isBusy.current = false;
    }
  };
}
