import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';

const ANALYTICS_TITLES = {
  name: 'nickname',
  gender: 'gender',
  birthday: 'birthday',
  status: 'status',
} as const;

interface ProfileEditorOptions {
  field: keyof typeof ANALYTICS_TITLES;
  /**
   * Identifies the container in which this editor shows its toasts. Required if the editor is a
   * modal, because modals cover the app's normal toasts.
   */
  toastHost?: { providerKey: string };
  /**
   * The toast for a text that the moderation rejects. If undefined, the value is saved without
   * moderation.
   */
  rejectionToast?: { text: string; id?: string };
  onSaved: () => void;
}

/**
 * Returns the state of an editor for one field of the user's profile, with a function to save. If
 * saving fails, shows the reason and leaves the editor open.
 */
export function useProfileEditor({
  field,
  toastHost,
  rejectionToast,
  onSaved,
}: ProfileEditorOptions) {
  const { t } = useTranslation();
  const { update } = useProfile();
  const [isSaving, setIsSaving] = useState(false);
  const beginWork = useScreenTask();

  const save = async (value: string) => {
    if (isSaving) return;
    setIsSaving(true);
    const { isStillCurrent } = beginWork();
    try {
      if (rejectionToast) {
        const { isApproved } = await checkText(value, 'NICKNAME_INPUT');
        if (!isApproved) {
          toast.error(rejectionToast.text, { id: rejectionToast.id, ...toastHost });
          return;
        }
      }
      await update({ [field]: value });
      sensorTrack.click('submit_profile_click', {
        content_info: { content: value, title: ANALYTICS_TITLES[field] },
      });
      if (isStillCurrent()) onSaved();
    } catch (error) {
      showErrorToast(error, t('更新失败，请重试'), toastHost);
    } finally {
      setIsSaving(false);
    }
  };
  return { isSaving, save };
}
