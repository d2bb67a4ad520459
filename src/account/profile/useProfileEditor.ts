import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { tellOnce } from '@/core/api';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';

const TRACKED_AS = {
  name: 'nickname',
  gender: 'gender',
  birthday: 'birthday',
  status: 'status',
} as const;

interface ProfileEditor {
  field: keyof typeof TRACKED_AS;
  /** Names the host for its messages where a modal covers that of the screen. */
  toastHost?: { providerKey: string };
  /** Makes moderation read the text first; shown when that refuses it. */
  refusal?: { text: string; id?: string };
  onSaved: () => void;
}

/** Saves one field of the user's profile. Whatever fails leaves the editor open and says why. */
export function useProfileEditor({ field, toastHost, refusal, onSaved }: ProfileEditor) {
  const { t } = useTranslation();
  const { update } = useProfile();
  const [isSaving, setIsSaving] = useState(false);
  const begin = useScreenWork();

  const save = async (value: string) => {
    if (isSaving) return;
    setIsSaving(true);
    const { isHere } = begin();
    try {
      if (refusal && !(await checkText(value, 'NICKNAME_INPUT')).isApproved) {
        toast.error(refusal.text, { id: refusal.id, ...toastHost });
        return;
      }
      await update({ [field]: value });
      sensorTrack.click('submit_profile_click', {
        content_info: { content: value, title: TRACKED_AS[field] },
      });
      if (isHere()) onSaved();
    } catch (error) {
      tellOnce(error, t('更新失败，请重试'), toastHost);
    } finally {
      setIsSaving(false);
    }
  };
  return { isSaving, save };
}
