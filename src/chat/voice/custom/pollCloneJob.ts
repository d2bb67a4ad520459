import { JobFailedError } from '@/ai/jobs/jobErrors';
import { throwIfAborted } from '@/core/events';
import { poll, type PollTiming } from '@/platform/polling';
import type { VoiceCloneResult } from '../service/voiceApi';

interface PollOptions extends PollTiming {
  id: string;
  signal: AbortSignal;
}

type TranslateFunction = (text: string, values?: Record<string, string>) => string;

/**
 * Maps the server's names for the stages of a job to translation keys for "upload", "clone" and
 * "preview".
 */
const STAGE_NAME_KEYS: Partial<Record<string, string>> = {
  upload: '上传',
  clone: '克隆',
  preview: '预览',
};

function toJobFailure(
  { stage, message }: NonNullable<VoiceCloneResult['error']>,
  translate: TranslateFunction,
): JobFailedError {
  const stageKey = STAGE_NAME_KEYS[stage];
  if (!stageKey) return new JobFailedError(message);
  const values = { stage: translate(stageKey), error: message };
  return new JobFailedError(translate('{{stage}}音频失败: {{error}}', values));
}

/**
 * Polls a clone job until the job has ended. Retries failed requests until the timeout expires.
 * Rejects if the job fails, the timeout expires, or the signal is aborted. To show the error to the
 * user, call `getFailureMessage`, which translates the error's message if necessary.
 */
export async function pollCloneJob(
  fetchResult: (id: string) => Promise<VoiceCloneResult | undefined>,
  { id, signal, ...timing }: PollOptions,
  translate: TranslateFunction,
): Promise<VoiceCloneResult> {
  const fetchEndedJob = async () => {
    const result = await fetchResult(id);
    if (!result) throw new Error('上传音频文件失败');
    const hasEnded = Boolean(result.previewAudioUrl || result.error);
    return hasEnded ? result : undefined;
  };
  const result = await poll(fetchEndedJob, signal, timing);
  throwIfAborted(signal);
  if (!result) throw new Error('请求超时');
  if (!result.previewAudioUrl && result.error) throw toJobFailure(result.error, translate);
  return result;
}
