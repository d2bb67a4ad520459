import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { i18n } from '@/core/i18n';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { askToSaveVoice } from '../askToSaveVoice';
import type { VoiceFile } from '../service/fileTypes';
import {
  EMPTY_CLONING_FORM,
  findMissingField,
  getVoiceGenerationState,
  setFormRecording,
  setFormSaveState,
  setFormVoiceName,
  VoiceGenerateState,
  type VoiceCloningForm,
} from './cloningState';
import { deletePickedRecording } from './pickRecording';
import { saveClonedVoice } from './saveClonedVoice';
import { useStartVoiceCloning } from './useStartVoiceCloning';

/** Translation keys of the messages about a missing field. */
const MISSING_FIELD_MESSAGES = { name: '请填写音色名称', file: '请上传音色文件' };

/**
 * Holds the form of the cloning screen, and clones and saves the voice. Asks for confirmation before
 * the user leaves the screen during a clone job, or with a voice that is not saved.
 */
export function useVoiceCloning() {
  const { t } = useTranslation();
  const beginSaving = useScreenTaskStarter();
  const [form, setForm] = useState(EMPTY_CLONING_FORM);
  const { name, file, clone, isCloning, saveState } = form;
  const step = getVoiceGenerationState(form);
  const cloneRecording = useStartVoiceCloning(setForm);
  useDeleteRecordingAfterUse(file);

  /** Changes a field. Does nothing during a save, because the save would not include the change. */
  const changeField = (change: (form: VoiceCloningForm) => VoiceCloningForm): void =>
    setForm((current) => (current.saveState === 'saving' ? current : change(current)));

  /** Starts a clone job. If a field is empty, shows a message about the missing field instead. */
  function startCloning(): void {
    const missingField = findMissingField(form);
    if (missingField) {
      toast.error(t(MISSING_FIELD_MESSAGES[missingField]), { id: 'voice-error' });
    } else if (step === VoiceGenerateState.GenerateReady && file && saveState !== 'saving') {
      void cloneRecording(file);
    }
  }

  const hasUnsavedClone = clone !== undefined && saveState !== 'saved';
  const leave = useLeaveGuard(isCloning || hasUnsavedClone, (discard) => {
    if (isCloning) askWhetherToStopCloning(discard);
    else askToSaveVoice(t('未完成音色定制，是否离开？离开后信息不保存。'), saveAndLeave, discard);
  });

  async function saveAndLeave(): Promise<void> {
    if (saveState !== 'unsaved') return;
    if (!clone) {
      toast.error(t('没有克隆任务'));
      return;
    }
    const { isStillCurrent } = beginSaving();
    setForm((current) => setFormSaveState(current, 'saving'));
    const isSaved = await saveClonedVoice(name, clone);
    setForm((current) => setFormSaveState(current, isSaved ? 'saved' : 'unsaved'));
    if (isSaved && isStillCurrent()) leave();
  }

  return {
    name,
    file,
    clone,
    /** The step that the generate button shows. */
    step,
    /** Whether a clone job is using the recording. If so, the recording must not be removed. */
    isRecordingInUse: isCloning,
    canSave: clone !== undefined && saveState === 'unsaved',
    setName: (newName: string) => changeField((current) => setFormVoiceName(current, newName)),
    setFile: (newFile: VoiceFile | null) =>
      changeField((current) => setFormRecording(current, newFile ?? undefined)),
    startCloning,
    save: () => void saveAndLeave(),
  };
}

/** Deletes the recording's file when the recording changes or the screen closes. */
function useDeleteRecordingAfterUse(file: VoiceFile | undefined): void {
  useEffect(() => {
    if (!file) return undefined;
    return () => deletePickedRecording(file);
  }, [file]);
}

/** Asks the user for confirmation before the screen closes and the clone job is cancelled. */
const askWhetherToStopCloning = (discard: () => void): void =>
  showAlert(i18n.t('音色生成中'), i18n.t('音色生成中，是否离开？离开后音色生成将中断。'), [
    { text: i18n.t('离开'), style: 'destructive', onPress: discard },
    { text: i18n.t('继续生成'), style: 'cancel' },
  ]);
