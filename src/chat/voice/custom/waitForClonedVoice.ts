import { JobFailedError } from '@/ai/jobs/jobErrors';
import { throwIfAborted } from '@/core/events';
import { poll, type PollTiming } from '@/platform/polling';
import type { VoiceCloneResult } from '../service/voiceApi';

interface PollOptions extends PollTiming {
  id: string;
  signal: AbortSignal;
}

type TranslateFunction = (text: string, values?: Record<string, string>) => string;

/** Maps the server's name of each stage to a translation key, which is in Chinese. */
const STAGE_TRANSLATION_KEYS: Partial<Record<string, string>> = {
  upload: '上传',
  clone: '克隆',
  preview: '预览',
};

/** Returns the server's reason for a failed job, with the name of the stage if it is known. */
function describeFailure(
  { stage, message }: NonNullable<VoiceCloneResult['error']>,
  translate: TranslateFunction,
): string {
  const stageKey = STAGE_TRANSLATION_KEYS[stage];
  if (!stageKey) return message;
  return translate('{{stage}}音频失败: {{error}}', { stage: translate(stageKey), error: message });
}

/**
 * Polls a clone job until the job has ended. Retries failed requests until the timeout expires.
 * Rejects with one of these errors:
 * - `JobFailedError`: the job has failed or timed out. The message is translated for the user.
 * - `AbortedError`: the signal was aborted.
 * - The error of the API client: the last request before the timeout has failed.
 */
export async function waitForClonedVoice(
  fetchResult: (id: string) => Promise<VoiceCloneResult | undefined>,
  { id, signal, ...timing }: PollOptions,
  translate: TranslateFunction,
): Promise<VoiceCloneResult> {
  const fetchEndedJob = async () => {
    const result = await fetchResult(id);
    // An empty response does not mean that the job has failed. `poll` catches this error and
    // repeats the request until the timeout.
    if (!result) throw new JobFailedError(translate('上传音频文件失败'));
    const hasEnded = Boolean(result.previewAudioUrl || result.error);
    return hasEnded ? result : undefined;
  };
  const result = await poll(fetchEndedJob, signal, timing);
  throwIfAborted(signal);
  if (!result) throw new JobFailedError(translate('请求超时'));
  if (!result.previewAudioUrl && result.error) {
    throw new JobFailedError(describeFailure(result.error, translate));
  }
  return result;
}
