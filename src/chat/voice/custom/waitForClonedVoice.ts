import { JobFailedError, JobStillRunningError } from '@/ai/jobs/jobErrors';
import { AbortedError } from '@/core/events';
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
 * - `JobFailedError`: the job has failed. The message is translated for the user.
 * - `JobStillRunningError`: the timeout has expired.
 * - `AbortedError`: the signal was aborted.
 * - Any other error: the last request before the timeout has failed.
 */
export async function waitForClonedVoice(
  fetchResult: (id: string) => Promise<VoiceCloneResult | undefined>,
  { id, signal, ...timing }: PollOptions,
  translate: TranslateFunction,
): Promise<{ voiceId: string; previewAudioUrl: string }> {
  const fetchEndedJob = async () => {
    const result = await fetchResult(id);
    // Treat an empty response like a failed request.
    if (!result) throw new Error('The response about the clone job is empty');
    const hasEnded = Boolean(result.previewAudioUrl || result.error);
    return hasEnded ? result : undefined;
  };
  const outcome = await poll(fetchEndedJob, signal, timing);
  if (outcome.kind === 'aborted') throw new AbortedError();
  if (outcome.kind === 'timedOut') throw new JobStillRunningError();
  const { voiceId = '', previewAudioUrl = '', error } = outcome.result;
  if (!previewAudioUrl && error) throw new JobFailedError(describeFailure(error, translate));
  return { voiceId, previewAudioUrl };
}
