import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';

interface SaveProfileTextOptions {
  /** The translation key of the toast that is shown if moderation refuses the text. */
  refusalText: string;
  onSave: (text: string) => Promise<void>;
  onClose: () => void;
}

/**
 * Returns a function that checks and saves a text of the creator's profile, and closes the sheet.
 * After a failure, it shows a toast and leaves the sheet open.
 */
export function useSaveProfileText({ refusalText, onSave, onClose }: SaveProfileTextOptions) {
  const { t } = useTranslation();
  const startSaving = useScreenTaskStarter();
  const { isBusy: isSaving, run } = useExclusiveTask();

  const save = (text: string): Promise<void> =>
    run(async () => {
      const signal = getSessionSignal();
      const { isStillCurrent } = startSaving();
      try {
        if (text) {
          // Names and bios are checked against the same rules.
          const { isApproved } = await checkText(text, 'NICKNAME_INPUT');
          // If the user has closed the sheet during the check, discard the edit.
          if (!isStillCurrent()) return;
          if (!isApproved) {
            toast.error(t(refusalText));
            return;
          }
        }
        await onSave(text);
        // The user may have closed the sheet in the meantime, and opened it again to edit the other
        // text. In this case, leave the sheet open.
        if (isStillCurrent()) onClose();
      } catch (error) {
        if (!signal.aborted) showErrorToast(error, t('更新失败，请重试'));
      }
    });

  return { isSaving, save };
}
