import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { checkText } from '@/core/moderation';
import { toast } from '@/platform/toast';
import { useScreenWork } from '@/ui/kit';

interface TextSaveOptions {
  /** What the user reads when the text is refused. */
  refusal: string;
  onSave: (text: string) => Promise<void>;
  onSaved: () => void;
}

/** Saves a text that others will read. Whatever fails leaves the sheet open and says why. */
export function useTextSave({ refusal, onSave, onSaved }: TextSaveOptions) {
  const { t } = useTranslation();
  const [isSaving, setIsSaving] = useState(false);
  const begin = useScreenWork();

  const save = async (text: string): Promise<void> => {
    const signal = getSessionSignal();
    const { isHere } = begin();
    setIsSaving(true);
    try {
      const isApproved = !text || (await checkText(text, 'NICKNAME_INPUT')).isApproved;
      if (signal.aborted) return;
      if (!isApproved) {
        toast.error(refusal);
        return;
      }
      await onSave(text);
      // The user may have closed the sheet, and opened it for another text.
      if (isHere()) onSaved();
    } catch (error) {
      if (!signal.aborted) tellOnce(error, t('更新失败，请重试'));
    } finally {
      setIsSaving(false);
    }
  };
  return { isSaving, save };
}
