import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { checkText } from '@/core/moderation';
import { useProfile } from '@/core/profile';
import type { UserProfile } from '@/model';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';

const ANALYTICS_FIELD_NAMES = {
  name: 'nickname',
  gender: 'gender',
  birthday: 'birthday',
  status: 'status',
} as const;

/** The moderation rules for nicknames. Status texts have no rules of their own and use these. */
const MODERATION_RULES_ID = 'NICKNAME_INPUT';

type EditableField = keyof typeof ANALYTICS_FIELD_NAMES;

interface ProfileEditorOptions<Field extends EditableField> {
  field: Field;
  /**
   * The container for this editor's toasts. Required for editors in a `SheetInModal`, which covers
   * the app's normal toasts.
   */
  toastHost?: { providerKey: string };
  /**
   * If set, the moderation service checks the value before it is saved. If the service rejects the
   * value, this toast appears. Leave this out for values that the user does not type, such as a
   * birthday.
   */
  moderation?: { rejectionText: string; toastId?: string };
  onSaved: () => void;
}

/**
 * Returns the state of an editor for one field of the user's profile, with a function to save. If
 * saving fails, shows the reason and leaves the editor open.
 */
export function useProfileEditor<Field extends EditableField>({
  field,
  toastHost,
  moderation,
  onSaved,
}: ProfileEditorOptions<Field>) {
  const { t } = useTranslation();
  const { update } = useProfile();
  const { isBusy: isSaving, run } = useExclusiveTask();
  const beginWork = useScreenTaskStarter();

  const saveOrShowError = async (value: NonNullable<UserProfile[Field]>) => {
    const { isStillCurrent } = beginWork();
    try {
      if (moderation) {
        const { isApproved } = await checkText(value, MODERATION_RULES_ID);
        if (!isApproved) {
          toast.error(moderation.rejectionText, { id: moderation.toastId, ...toastHost });
          return;
        }
      }
      await update({ [field]: value });
      sensorTrack.click('submit_profile_click', {
        content_info: { content: value, title: ANALYTICS_FIELD_NAMES[field] },
      });
      if (isStillCurrent()) onSaved();
    } catch (error) {
      showErrorToast(error, t('更新失败，请重试'), toastHost);
    }
  };
  return {
    isSaving,
    /** Saves the value. Never rejects: errors appear in a toast. */
    save: (value: NonNullable<UserProfile[Field]>) => run(() => saveOrShowError(value)),
  };
}
