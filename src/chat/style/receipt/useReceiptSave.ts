import { useNavigation } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startSessionWork } from '@/core/events';
import { toast } from '@/platform/toast';
import { goBackOrToTabs } from '@/ui/kit';
import { saveChatStyle, tellSaveFailure } from '../saveChatStyle';
import type { ReadReceiptOption } from './receiptOptions';

/** Saves a read-receipt style for a conversation and leaves the screen. */
export function useReceiptSave(
  cid: string | undefined,
  track: (option: ReadReceiptOption) => void,
) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const [isSaving, setIsSaving] = useState(false);

  const save = async (option: ReadReceiptOption) => {
    if (!cid) return;
    const { isOutlived } = startSessionWork();
    setIsSaving(true);
    try {
      await saveChatStyle(cid, { readStyleItemId: option.id ?? null });
      if (isOutlived()) return;
      track(option);
      toast.success(t('保存成功'));
      if (navigation.isFocused()) goBackOrToTabs();
    } catch (error) {
      tellSaveFailure(error);
    } finally {
      setIsSaving(false);
    }
  };
  return { isSaving, save };
}
