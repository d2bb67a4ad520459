import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useSaveAndLeave } from '@/ui/kit';
import { askToSaveVoice } from '../askToSaveVoice';
import type { ClonedVoice } from './cloneVoice';
import type { VoiceCloningForm } from './cloningState';
import { saveClonedVoice } from './saveClonedVoice';

/**
 * Saves the cloned voice under the name in the form, and then closes the screen. If the user leaves
 * the screen earlier, asks whether to save the voice or to stop cloning.
 */
export function useSaveClonedVoice({ name, clone }: VoiceCloningForm) {
  const { t } = useTranslation();
  const [savedVoice, setSavedVoice] = useState<ClonedVoice>();
  const isCloning = clone.kind === 'running';
  const voice = clone.kind === 'finished' ? clone.voice : undefined;
  const isUnsaved = voice !== undefined && voice !== savedVoice;

  const { isSaving, saveAndLeave } = useSaveAndLeave({
    hasChanges: isCloning || isUnsaved,
    async save() {
      if (!voice) {
        toast.error(t('没有克隆任务'));
        return false;
      }
      const isSaved = await saveClonedVoice(name, voice);
      if (isSaved) setSavedVoice(voice);
      return isSaved;
    },
    ask({ save, leave }) {
      const question = t('未完成音色定制，是否离开？离开后信息不保存。');
      if (isCloning) askWhetherToStopCloning(leave);
      else askToSaveVoice(question, save, leave);
    },
  });

  return {
    isSaving,
    canSave: isUnsaved && !isSaving,
    save: () => void saveAndLeave(),
  };
}

/** Asks the user for confirmation before the screen closes and the clone job is cancelled. */
const askWhetherToStopCloning = (stopAndLeave: () => void): void =>
  showAlert(i18n.t('音色生成中'), i18n.t('音色生成中，是否离开？离开后音色生成将中断。'), [
    { text: i18n.t('离开'), style: 'destructive', onPress: stopAndLeave },
    { text: i18n.t('继续生成'), style: 'cancel' },
  ]);
