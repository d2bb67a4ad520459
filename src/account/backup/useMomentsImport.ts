import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { contactsAtom, momentsAtom, readStoredJson, STORAGE_KEYS, store } from '@/core/state';
import type { Contact, MomentItem } from '@/model';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useScreenTask } from '@/ui/kit';

/** How long the success message stays visible before the app shows another screen. */
const SUCCESS_MESSAGE_TIME_MS = 1000;

/** Sends an analytics event when the user presses a button that exports or imports moments. */
export const trackBackupPress = (action: 'export' | 'import', type: 'cloud' | 'local'): void =>
  sensorTrack.click(`${action}_chat_history_click`, { content_add_info: { type } });

/** The result of an import that has not failed. A failed import rejects instead. */
export type MomentsImportOutcome = 'imported' | 'accountChanged';

/** Updates the running app with the imported roles and moments, and shows the tabs. */
function openTabsWithImportedData(): void {
  const contacts = readStoredJson<Contact[] | null>(STORAGE_KEYS.CONTACTS, null);
  const moments = readStoredJson<MomentItem[] | null>(STORAGE_KEYS.MOMENTS, null);
  if (contacts) store.set(contactsAtom, contacts);
  if (moments) store.set(momentsAtom, moments);
  router.dismissTo('/(tabs)');
}

/** Returns a function that asks the user to confirm an import, runs it and shows the result. */
export function useMomentsImport() {
  const { t } = useTranslation();
  const beginWork = useScreenTask();

  const runImport = async (importMoments: () => Promise<MomentsImportOutcome>) => {
    const { isStillCurrent } = beginWork();
    try {
      const outcome = await importMoments();
      if (outcome === 'accountChanged') return;
      toast.success(t('导入成功'));
      setTimeout(() => {
        if (isStillCurrent()) openTabsWithImportedData();
      }, SUCCESS_MESSAGE_TIME_MS);
    } catch (error) {
      logger.error('导入动态失败:', error);
      showErrorToast(error, t('导入失败'));
    }
  };

  return (question: string, importMoments: () => Promise<MomentsImportOutcome>): void =>
    showAlert(question, t('将使用备份中的动态替换本地动态，导入后不可撤销'), [
      { text: t('取消'), style: 'cancel' },
      { text: t('确认导入'), style: 'destructive', onPress: () => void runImport(importMoments) },
    ]);
}
