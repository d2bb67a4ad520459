import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getFailureMessage } from '@/ai';
import { showErrorToast } from '@/core/api';
import { createChildController, getSessionSignal } from '@/core/events';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard, useScreenTask } from '@/ui/kit';
import { askToSaveVoice } from '../askToSaveVoice';
import type { VoiceFile } from '../service/fileTypes';
import { cloneVoice } from './cloneVoice';
import {
  EMPTY_CLONING_FORM,
  getGenerateState,
  markCloningFailed,
  markCloningFinished,
  markCloningStarted,
  setRecording,
  setVoiceName,
  VoiceGenerateState,
} from './cloningState';
import { deletePickedRecording, trackUploadFailure } from './pickRecording';
import { saveClonedVoice } from './saveClonedVoice';

const LOADING_TOAST = { id: 'clone-loading' };

/**
 * Holds the form of the cloning screen, with functions that clone a voice and save the cloned
 * voice.
 */
export function useVoiceCloning() {
  const { t } = useTranslation();
  const beginSaving = useScreenTask();
  const [form, setForm] = useState(EMPTY_CLONING_FORM);
  const [saveState, setSaveState] = useState<'unsaved' | 'saving' | 'saved'>('unsaved');
  const { name, file, clone, isRunning } = form;
  const generateState = getGenerateState(form);
  const isGenerating = generateState === VoiceGenerateState.Generating;

  const job = useRef<AbortController>(undefined);
  useEffect(
    () => () => {
      job.current?.abort();
      toast.dismiss(LOADING_TOAST.id);
    },
    [],
  );

  // Deletes the recording's file when the recording changes or the screen closes.
  useEffect(() => {
    if (!file) return undefined;
    return () => deletePickedRecording(file);
  }, [file]);

  async function generate(): Promise<void> {
    if (!file || isRunning) return;
    const controller = createChildController(getSessionSignal());
    job.current = controller;
    setForm(markCloningStarted);
    setSaveState('unsaved');
    toast.loading(t('克隆中...'), LOADING_TOAST);
    try {
      const newClone = await cloneVoice(file, controller.signal);
      toast.dismiss(LOADING_TOAST.id);
      setForm((current) => markCloningFinished(current, newClone));
      toast.success(t('克隆成功'));
    } catch (error) {
      // If the user has left the screen or signed out, show no error.
      if (controller.signal.aborted) return;
      toast.dismiss(LOADING_TOAST.id);
      setForm(markCloningFailed);
      const message = getFailureMessage(error, '上传音频文件失败');
      trackUploadFailure(message);
      showErrorToast(error, message);
    } finally {
      controller.abort();
    }
  }

  /** Starts a clone job. If a field is empty, shows a message about the missing field instead. */
  function pressGenerate(): void {
    if (generateState === VoiceGenerateState.GenerateReady) {
      void generate();
    } else if (generateState === VoiceGenerateState.Disabled) {
      const isFileMissing = name.trim() !== '';
      toast.error(t(isFileMissing ? '请上传音色文件' : '请填写音色名称'), { id: 'voice-error' });
    }
  }

  const hasUnsavedClone = clone !== undefined && saveState !== 'saved';
  const leave = useLeaveGuard(isGenerating || hasUnsavedClone, (discard) => {
    if (isGenerating) {
      showAlert(t('音色生成中'), t('音色生成中，是否离开？离开后音色生成将中断。'), [
        { text: t('离开'), style: 'destructive', onPress: discard },
        { text: t('继续生成'), style: 'cancel' },
      ]);
    } else {
      askToSaveVoice(t('未完成音色定制，是否离开？离开后信息不保存。'), save, discard);
    }
  });

  async function save(): Promise<void> {
    if (saveState !== 'unsaved') return;
    const { isStillCurrent } = beginSaving();
    setSaveState('saving');
    const isSaved = await saveClonedVoice(name, clone);
    setSaveState(isSaved ? 'saved' : 'unsaved');
    if (isSaved && isStillCurrent()) leave();
  }

  return {
    name,
    file,
    clone,
    generateState,
    isRunning,
    canSave: clone !== undefined && saveState === 'unsaved',
    setName: (newName: string) => setForm((current) => setVoiceName(current, newName)),
    setFile(newFile: VoiceFile | null): void {
      setSaveState('unsaved');
      setForm((current) => setRecording(current, newFile ?? undefined));
    },
    pressGenerate,
    save: () => void save(),
  };
}
