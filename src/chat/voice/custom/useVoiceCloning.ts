import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { getFailureWords } from '@/ai';
import { tellOnce } from '@/core/api';
import { createChildController, getSessionSignal } from '@/core/events';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import { useLeaveGuard, useScreenWork } from '@/ui/kit';
import { askToSaveVoice } from '../askToSaveVoice';
import type { VoiceFile } from '../service/fileTypes';
import { cloneVoice } from './cloneVoice';
import {
  begun,
  EMPTY_CLONING,
  ended,
  getGenerateState,
  VoiceGenerateState,
  withFile,
  withName,
} from './cloningState';
import { forgetRecording, trackUploadFailure } from './pickRecording';
import { saveClonedVoice } from './saveClonedVoice';

const LOADING = { id: 'clone-loading' };

/** From a recording and a name to a voice of the user's own. */
export function useVoiceCloning() {
  const { t } = useTranslation();
  const beginSaving = useScreenWork();
  const [cloning, setCloning] = useState(EMPTY_CLONING);
  const [saving, setSaving] = useState<'no' | 'running' | 'done'>('no');
  const running = useRef<AbortController>(undefined);
  useEffect(
    () => () => {
      running.current?.abort();
      toast.dismiss(LOADING.id);
    },
    [],
  );
  const { name, file, clone, isRunning } = cloning;
  const state = getGenerateState(cloning);

  useEffect(() => file && (() => forgetRecording(file)), [file]);

  async function generate(): Promise<void> {
    if (!file || isRunning) return;
    running.current?.abort();
    running.current = createChildController(getSessionSignal());
    const { signal } = running.current;
    setCloning(begun);
    setSaving('no');
    toast.loading(t('克隆中...'), LOADING);
    try {
      const made = await cloneVoice(file, signal);
      if (signal.aborted) return;
      toast.dismiss(LOADING.id);
      setCloning((current) => ended(current, made));
      toast.success(t('克隆成功'));
    } catch (error) {
      if (signal.aborted) return;
      toast.dismiss(LOADING.id);
      setCloning((current) => ended(current));
      const text = getFailureWords(error, '上传音频文件失败');
      trackUploadFailure(text);
      tellOnce(error, text);
    }
  }

  function press(): void {
    if (state === VoiceGenerateState.GenerateReady) void generate();
    if (state !== VoiceGenerateState.Disabled) return;
    toast.error(t(name.trim() ? '请上传音色文件' : '请填写音色名称'), { id: 'voice-error' });
  }

  const leave = useLeaveGuard(
    state === VoiceGenerateState.Generating || (!!clone && saving !== 'done'),
    (discard) => {
      if (state !== VoiceGenerateState.Generating) {
        return askToSaveVoice(t('未完成音色定制，是否离开？离开后信息不保存。'), save, discard);
      }
      showAlert(t('音色生成中'), t('音色生成中，是否离开？离开后音色生成将中断。'), [
        { text: t('离开'), style: 'destructive', onPress: discard },
        { text: t('继续生成'), style: 'cancel' },
      ]);
    },
  );

  async function save(): Promise<void> {
    if (saving !== 'no') return;
    const { isHere } = beginSaving();
    setSaving('running');
    const isSaved = await saveClonedVoice(name, clone);
    setSaving(isSaved ? 'done' : 'no');
    if (isSaved && isHere()) leave();
  }

  return {
    name,
    file,
    clone,
    state,
    isRunning,
    canSave: !!clone && saving === 'no',
    setName: (next: string) => setCloning((current) => withName(current, next)),
    setFile(next: VoiceFile | null): void {
      setSaving('no');
      setCloning((current) => withFile(current, next ?? undefined));
    },
    press,
    save: () => void save(),
  };
}
