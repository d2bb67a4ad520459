import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard, useScreenTaskStarter } from '@/ui/kit';
import { askToSaveVoice } from '../askToSaveVoice';
import type { VoiceFile } from '../service/fileTypes';
import {
  EMPTY_CLONING_FORM,
  findMissingField,
  getCloningStep,
  VoiceGenerateState,
  withRecording,
  withSaveState,
  withVoiceName,
} from './cloningState';
import { deletePickedRecording } from './pickRecording';
import { saveClonedVoice } from './saveClonedVoice';
import { useCloneJob } from './useCloneJob';

/** Translation keys of the messages about a missing field. */
const MISSING_FIELD_MESSAGES = { name: '请填写音色名称', file: '请上传音色文件' };

/**
 * Holds the form of the cloning screen, with functions that clone a voice and save the cloned
 * voice.
 */
export function useVoiceCloning() {
  const { t } = useTranslation();
  const beginSaving = useScreenTaskStarter();
  const [form, setForm] = useState(EMPTY_CLONING_FORM);
  const { name, file, clone, isRunning, saveState } = form;
  const generateState = getCloningStep(form);
  const generateVoice = useCloneJob(setForm);
  useDeleteRecordingAfterUse(file);

  /** Starts a clone job. If a field is empty, shows a message about the missing field instead. */
  function pressGenerate(): void {
    const missingField = findMissingField(form);
    if (missingField) {
      toast.error(t(MISSING_FIELD_MESSAGES[missingField]), { id: 'voice-error' });
    } else if (generateState === VoiceGenerateState.GenerateReady && file) {
      void generateVoice(file);
    }
  }

  const leave = useLeaveCloningGuard({
    isGenerating: generateState === VoiceGenerateState.Generating,
    hasUnsavedClone: clone !== undefined && saveState !== 'saved',
    save,
  });

  async function save(): Promise<void> {
    if (saveState !== 'unsaved') return;
    const { isStillCurrent } = beginSaving();
    setForm((current) => withSaveState(current, 'saving'));
    const isSaved = await saveClonedVoice(name, clone);
    setForm((current) => withSaveState(current, isSaved ? 'saved' : 'unsaved'));
    if (isSaved && isStillCurrent()) leave();
  }

  return {
    name,
    file,
    clone,
    generateState,
    /** Whether a clone job is running, even if the user has emptied the name in the meantime. */
    isRunning,
    canSave: clone !== undefined && saveState === 'unsaved',
    setName: (newName: string) => setForm((current) => withVoiceName(current, newName)),
    setFile: (newFile: VoiceFile | null) =>
      setForm((current) => withRecording(current, newFile ?? undefined)),
    pressGenerate,
    save: () => void save(),
  };
}

/** Deletes the recording's file when the recording changes or the screen closes. */
function useDeleteRecordingAfterUse(file: VoiceFile | undefined): void {
  useEffect(() => {
    if (!file) return undefined;
    return () => deletePickedRecording(file);
  }, [file]);
}

interface LeaveCloningGuardOptions {
  isGenerating: boolean;
  hasUnsavedClone: boolean;
  save: () => Promise<void>;
}

/**
 * Asks the user for confirmation before the screen closes, if a voice is still being cloned or is
 * not saved. Returns a function that closes the screen without asking.
 */
function useLeaveCloningGuard({ isGenerating, hasUnsavedClone, save }: LeaveCloningGuardOptions) {
  const { t } = useTranslation();
  return useLeaveGuard(isGenerating || hasUnsavedClone, (discard) => {
    if (isGenerating) {
      showAlert(t('音色生成中'), t('音色生成中，是否离开？离开后音色生成将中断。'), [
        { text: t('离开'), style: 'destructive', onPress: discard },
        { text: t('继续生成'), style: 'cancel' },
      ]);
    } else {
      askToSaveVoice(t('未完成音色定制，是否离开？离开后信息不保存。'), save, discard);
    }
  });
}
