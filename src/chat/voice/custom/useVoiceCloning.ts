import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from '@/platform/toast';
import { useRunOnUnmount } from '@/ui/kit/useRunOnUnmount';
import type { VoiceFile } from '../service/fileTypes';
import {
  EMPTY_CLONING_FORM,
  findMissingField,
  getVoiceGenerationState,
  setFormRecording,
  setFormVoiceName,
  VoiceGenerateState,
} from './cloningState';
import { deletePickedRecording } from './pickRecording';
import { useSaveClonedVoice } from './useSaveClonedVoice';
import { useStartVoiceCloning } from './useStartVoiceCloning';

/** Translation keys of the messages about a missing field. */
const MISSING_FIELD_MESSAGES = { name: '请填写音色名称', file: '请上传音色文件' };

/**
 * Holds the form of the cloning screen: the name, the recording and the voice cloned from it. The
 * recording cannot change while a voice is being cloned or saved. The name cannot change while a
 * voice is being saved.
 */
export function useVoiceCloning() {
  const { t } = useTranslation();
  const [form, setForm] = useState(EMPTY_CLONING_FORM);
  const { name, file, clone } = form;
  const step = getVoiceGenerationState(form);
  const isCloning = clone.kind === 'running';
  const startCloningJob = useStartVoiceCloning(setForm);
  const { isSaving, canSave, save } = useSaveClonedVoice(form);

  const deleteRecording = () => {
    if (file) deletePickedRecording(file);
  };
  useRunOnUnmount(deleteRecording);

  return {
    name,
    file,
    clonedVoice: clone.kind === 'finished' ? clone.voice : undefined,
    step,
    isCloning,
    canSave,
    save,
    setName(newName: string): void {
      if (!isSaving) setForm((current) => setFormVoiceName(current, newName));
    },
    /** Replaces or removes the recording. */
    setFile(newFile: VoiceFile | null): void {
      if (isCloning || isSaving) return;
      deleteRecording();
      setForm((current) => setFormRecording(current, newFile ?? undefined));
    },
    /** Clones the voice. If a field is empty, shows a message about the missing field instead. */
    startCloning(): void {
      const missingField = findMissingField(form);
      if (missingField) {
        toast.error(t(MISSING_FIELD_MESSAGES[missingField]), { id: 'voice-error' });
      } else if (step === VoiceGenerateState.GenerateReady && file && !isSaving) {
        void startCloningJob(file);
      }
    },
  };
}
