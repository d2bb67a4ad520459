import { router } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useScreenTaskStarter } from '@/ui/kit';
import type { MomentsRestoreOutcome } from '../afterSignIn/cloudBackup';

/**
 * How long the success message stays visible before the app opens the main screen. The loading
 * cover is removed before this delay, because it would hide the message.
 */
const SUCCESS_MESSAGE_TIME_MS = 1000;

/**
 * Lets the user replace the moments (posts) on this device with those of a backup. While
 * `isImporting` is true, the caller must cover the screen.
 */
export function useMomentsImport() {
  const { t } = useTranslation();
  const beginWork = useScreenTaskStarter();
  const [isImporting, setIsImporting] = useState(false);

  const runImport = async (importMoments: () => Promise<MomentsRestoreOutcome>) => {
    const { isStillCurrent } = beginWork();
    setIsImporting(true);
    try {
      const outcome = await importMoments();
      if (outcome === 'noMoments') throw new Error('The backup has no moments');
      toast.success(t('导入成功'));
      setTimeout(() => {
        if (isStillCurrent()) router.dismissTo('/(tabs)');
      }, SUCCESS_MESSAGE_TIME_MS);
    } catch (error) {
      logger.error('导入动态失败:', error);
      // If another account has signed in, the error is an `AbortedError`, which `showErrorToast`
      // ignores.
      showErrorToast(error, t('导入失败'));
    } finally {
      setIsImporting(false);
    }
  };

  const askToImport = (question: string, importMoments: () => Promise<MomentsRestoreOutcome>) =>
    showAlert(question, t('将使用备份中的动态替换本地动态，导入后不可撤销'), [
      { text: t('取消'), style: 'cancel' },
      { text: t('确认导入'), style: 'destructive', onPress: () => void runImport(importMoments) },
    ]);
  return { askToImport, isImporting };
}
