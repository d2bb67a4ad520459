import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal } from '@/core/events';
import { pickImg, PICKING_TOAST } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { useCreatorProfile } from '@/roles/creators';

/** Lets the creator pick another picture, and saves it. */
export function useCreatorAvatar(): () => Promise<void> {
  const { t } = useTranslation();
  const { update } = useCreatorProfile();
  const isBusy = useRef(false);

  return async () => {
    if (isBusy.current) return;
    isBusy.current = true;
    const signal = getSessionSignal();
    try {
      const avatar = await pickImg({ aspect: [1, 1] });
      // Picking takes its time, and the next user's picture is not this one's to change.
      if (!avatar || signal.aborted) return;
      await update({ avatar });
      toast.success(t('切换成功'), PICKING_TOAST);
    } catch {
      if (!signal.aborted) toast.error(t('更新失败，请重试'), PICKING_TOAST);
      else toast.dismiss(PICKING_TOAST.id);
    } finally {
      isBusy.current = false;
    }
  };
}
