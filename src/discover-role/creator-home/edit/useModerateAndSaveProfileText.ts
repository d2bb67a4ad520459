import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';

interface ModerateAndSaveProfileTextOptions {
  /** The toast that is shown if the moderation refuses the text. */
  moderationRefusalText: string;
  onSave: (text: string) => Promise<void>;
  onSaved: () => void;
}

/**
 * `save` checks and saves a text that other users can read. It never rejects. If the text is not
 * saved, a toast shows the reason, and the sheet stays open.
 */
export function useModerateAndSaveProfileText({
  moderationRefusalText,
  onSave,
  onSaved,
}: ModerateAndSaveProfileTextOptions) {
  const { t } = useTranslation();
  const [isSaving, setIsSaving] = useState(false);
  const begin = useScreenTaskStarter();

  const save = async (text: string): Promise<void> => {
    const signal = getSessionSignal();
    const { isStillCurrent } = begin();
    setIsSaving(true);
    try {
      if (text) {
        const { isApproved } = await checkText(text, 'NICKNAME_INPUT');
        if (signal.aborted) return;
        if (!isApproved) {
          toast.error(moderationRefusalText);
          return;
        }
      }
      await onSave(text);
      // Call `onSaved` only if the sheet still shows the same text. The user may have closed the
      // sheet in the meantime, and opened it again for another text.
      if (isStillCurrent()) onSaved();
    } catch (error) {
      if (!signal.aborted) showErrorToast(error, t('更新失败，请重试'));
    } finally {
      setIsSaving(false);
    }
  };
  return { isSaving, save };
}
