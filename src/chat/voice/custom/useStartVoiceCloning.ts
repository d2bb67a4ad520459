import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { getFailureMessage } from '@/ai';
import { showErrorToast } from '@/core/api';
import { createChildAbortController, getSessionSignal } from '@/core/events';
import { toast } from '@/platform/toast';
import type { VoiceFile } from '../service/fileTypes';
import { cloneVoice } from './cloneVoice';
import {
  markCloningFailed,
  markCloningFinished,
  markCloningStarted,
  type VoiceCloningForm,
} from './cloningState';
import { trackVoiceUploadFailure } from './voiceUploadFailure';

const LOADING_TOAST_OPTIONS = { id: 'clone-loading' };

type CloningFormUpdater = (change: (form: VoiceCloningForm) => VoiceCloningForm) => void;

/**
 * Returns a function that clones a voice from a recording. Stores the progress in the form, and
 * shows the result as a toast. Leaving the screen cancels the job.
 */
export function useStartVoiceCloning(
  changeForm: CloningFormUpdater,
): (file: VoiceFile) => Promise<void> {
  const { t } = useTranslation();
  const job = useRef<AbortController>(undefined);
  useEffect(
    () => () => {
      job.current?.abort();
      toast.dismiss(LOADING_TOAST_OPTIONS.id);
    },
    [],
  );

  return async (file) => {
    job.current?.abort();
    const controller = createChildAbortController(getSessionSignal());
    job.current = controller;
    changeForm(markCloningStarted);
    toast.loading(t('克隆中...'), LOADING_TOAST_OPTIONS);
    try {
      // If the user leaves the screen, `cloneVoice` rejects. So the next lines only run while the
      // screen is open.
      const newClone = await cloneVoice(file, controller.signal);
      toast.dismiss(LOADING_TOAST_OPTIONS.id);
      changeForm((current) => markCloningFinished(current, newClone));
      toast.success(t('克隆成功'));
    } catch (error) {
      // If the user has left the screen or signed out, show no error.
      if (controller.signal.aborted) return;
      toast.dismiss(LOADING_TOAST_OPTIONS.id);
      changeForm(markCloningFailed);
      // `getFailureMessage` also translates the fallback.
      const message = getFailureMessage(error, '上传音频文件失败');
      trackVoiceUploadFailure(message);
      showErrorToast(error, message);
    } finally {
      // The job has ended, so this cancels nothing. It removes the controller's listener from the
      // session's signal, which would otherwise keep the controller in memory.
      controller.abort();
    }
  };
}
