import { JobFailedError } from '@/ai/jobs/jobErrors';
import { poll, type PollTiming } from '@/platform/polling';
import type { VoiceCloneResult } from '../service/voiceApi';

interface PollOptions extends PollTiming {
  id: string;
  /** Ends the polling. */
  signal: AbortSignal;
}

type Translate = (text: string, values?: Record<string, string>) => string;

const STAGES: Partial<Record<string, string>> = { upload: '上传', clone: '克隆', preview: '预览' };

function toFailure(
  { stage, message }: NonNullable<VoiceCloneResult['error']>,
  translate: Translate,
): Error {
  const name = STAGES[stage];
  if (!name) return new JobFailedError(message);
  return new JobFailedError(
    translate('{{stage}}音频失败: {{error}}', { stage: translate(name), error: message }),
  );
}

/**
 * Looks at a clone job until it has ended. What the job itself says counts at once, a failed
 * request only when it was the last. It gives nothing once the signal is aborted.
 */
export async function pollCloneJob(
  fetch: (id: string) => Promise<VoiceCloneResult>,
  { id, signal, ...timing }: PollOptions,
  translate: Translate,
): Promise<VoiceCloneResult | undefined> {
  const look = async () => {
    const result: VoiceCloneResult | undefined = await fetch(id);
    if (!result) throw new Error('上传音频文件失败');
    return result.previewAudioUrl || result.error ? result : undefined;
  };
  const result = await poll(look, signal, timing);
  if (signal.aborted) return undefined;
  if (!result) throw new Error('请求超时');
  if (!result.previewAudioUrl && result.error) throw toFailure(result.error, translate);
  return result;
}
