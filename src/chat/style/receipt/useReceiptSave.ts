import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTask } from '@/ui/kit';
import { saveChatStyle, showSaveError } from '../saveChatStyle';
import type { ReadReceiptOption } from './receiptOptions';

/**
 * Returns a function that saves a read-receipt style for a conversation and then closes the screen.
 * Shows errors in a toast.
 */
export function useReceiptSave(
  cid: string | undefined,
  track: (option: ReadReceiptOption) => void,
) {
  const { t } = useTranslation();
  const beginTask = useScreenTask();
  const [isSaving, setIsSaving] = useState(false);

  const save = async (option: ReadReceiptOption) => {
    if (!cid) return;
    const signal = getSessionSignal();
    const { isStillCurrent } = beginTask();
    setIsSaving(true);
    try {
      await rejectIfAborted(signal, saveChatStyle(cid, { readStyleItemId: option.id ?? null }));
      track(option);
      toast.success(t('保存成功'));
      if (isStillCurrent()) goBackOrToTabs();
    } catch (error) {
      showSaveError(error);
    } finally {
      setIsSaving(false);
    }
  };
  return {
    isSaving,
    save,
    /**
     * Call this when the user selects another style while a save is running. The screen then stays
     * open after that save.
     */
    keepScreenOpen: () => void beginTask(),
  };
}
