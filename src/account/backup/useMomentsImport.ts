import { router } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import type { MomentsRestoreOutcome } from '../afterSignIn/cloudBackup';

/** How long the success message stays visible before the app shows another screen. */
const SUCCESS_MESSAGE_TIME_MS = 1000;

/**
 * Returns a function that imports moments (posts) from a backup, after the user has confirmed this.
 * Shows the result. After a success, returns to the main screen.
 */
export function useMomentsImport() {
  const { t } = useTranslation();
  const beginWork = useScreenTaskStarter();

  const showFailure = (error: unknown) => {
    logger.error('导入动态失败:', error);
    showErrorToast(error, t('导入失败'));
  };

  const runImport = async (importMoments: () => Promise<MomentsRestoreOutcome>) => {
    const { isStillCurrent } = beginWork();
    try {
      const outcome = await importMoments();
      if (outcome === 'accountChanged') return;
      if (outcome === 'noMoments') {
        showFailure(new Error('The backup has no moments'));
        return;
      }
      toast.success(t('导入成功'));
      setTimeout(() => {
        if (isStillCurrent()) router.dismissTo('/(tabs)');
      }, SUCCESS_MESSAGE_TIME_MS);
    } catch (error) {
      // `showFailure` shows no toast for an `AbortedError`, which means that the account has
      // changed during the import.
      showFailure(error);
    }
  };

  return (question: string, importMoments: () => Promise<MomentsRestoreOutcome>): void =>
    showAlert(question, t('将使用备份中的动态替换本地动态，导入后不可撤销'), [
      { text: t('取消'), style: 'cancel' },
      { text: t('确认导入'), style: 'destructive', onPress: () => void runImport(importMoments) },
    ]);
}
