import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenWork } from '@/ui/kit';
import { saveChatStyle, tellSaveFailure } from '../saveChatStyle';
import type { ReadReceiptOption } from './receiptOptions';

/** Saves a read-receipt style for a conversation and leaves the screen. */
export function useReceiptSave(
  cid: string | undefined,
  track: (option: ReadReceiptOption) => void,
) {
  const { t } = useTranslation();
  const begin = useScreenWork();
  const [isSaving, setIsSaving] = useState(false);

  const save = async (option: ReadReceiptOption) => {
    if (!cid) return;
    const signal = getSessionSignal();
    const { isHere } = begin();
    setIsSaving(true);
    try {
      await rejectIfAborted(signal, saveChatStyle(cid, { readStyleItemId: option.id ?? null }));
      track(option);
      toast.success(t('保存成功'));
      if (isHere()) goBackOrToTabs();
    } catch (error) {
      tellSaveFailure(error);
    } finally {
      setIsSaving(false);
    }
  };
  return {
    isSaving,
    save,
    /** The user chooses anew, and the screen stays for that. */
    stay: () => void begin(),
  };
}
