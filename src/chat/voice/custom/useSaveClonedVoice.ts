import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '../../useExclusiveTask';
import { askToSaveVoice } from '../askToSaveVoice';
import type { ClonedVoice } from './cloneVoice';
import type { VoiceCloningForm } from './cloningState';
import { saveClonedVoice } from './saveClonedVoice';

/**
 * Saves the cloned voice under the name in the form, and then closes the screen. If the user leaves
 * the screen earlier, asks whether to save the voice or to stop cloning.
 */
export function useSaveClonedVoice({ name, clone, isCloning }: VoiceCloningForm) {
  const { t } = useTranslation();
  const startScreenTask = useScreenTaskStarter();
  const { isBusy: isSaving, run } = useExclusiveTask();
  const [savedClone, setSavedClone] = useState<ClonedVoice>();
  const hasUnsavedClone = clone !== undefined && clone !== savedClone;

  const saveAndLeave = (leaveScreen: () => void): Promise<void> =>
    run(async () => {
      if (!clone) {
        toast.error(t('没有克隆任务'));
        return;
      }
      const { isStillCurrent } = startScreenTask();
      const isSaved = await saveClonedVoice(name, clone);
      if (!isSaved) return;
      setSavedClone(clone);
      if (isStillCurrent()) leaveScreen();
    });

  const leave = useLeaveGuard(isSaving || isCloning || hasUnsavedClone, (proceed) => {
    if (isSaving) {
      toast(t('正在保存...'), { id: 'saving' });
    } else if (isCloning) {
      askWhetherToStopCloning(proceed);
    } else {
      const question = t('未完成音色定制，是否离开？离开后信息不保存。');
      askToSaveVoice(question, () => saveAndLeave(proceed), proceed);
    }
  });

  return {
    isSaving,
    canSave: hasUnsavedClone && !isSaving,
    save: () => void saveAndLeave(leave),
  };
}

/** Asks the user for confirmation before the screen closes and the clone job is cancelled. */
const askWhetherToStopCloning = (stopAndLeave: () => void): void =>
  showAlert(i18n.t('音色生成中'), i18n.t('音色生成中，是否离开？离开后音色生成将中断。'), [
    { text: i18n.t('离开'), style: 'destructive', onPress: stopAndLeave },
    { text: i18n.t('继续生成'), style: 'cancel' },
  ]);
