import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { AbortedError } from '@/core/events';
import { pickImg, PICKING_TOAST } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { toast } from '@/platform/toast';

/** Lets the user pick another picture, and saves it. */
export function useAvatarChange(): () => Promise<void> {
  const { t } = useTranslation();
  const { update } = useProfile();
  return async () => {
    try {
      const avatar = await pickImg({ aspect: [1, 1], place: 'avatar' });
      if (!avatar) return;
      await update({ avatar });
      toast.success(t('切换成功'), PICKING_TOAST);
      sensorTrack.click('submit_profile_click', {
        content_info: { content: avatar, title: 'avatar' },
      });
    } catch (error) {
      if (error instanceof AbortedError) toast.dismiss(PICKING_TOAST.id);
      else toast.error(t('更新失败，请重试'), PICKING_TOAST);
    }
  };
}
