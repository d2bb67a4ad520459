import type { VoiceCloneResult } from '../service/voiceApi';

interface PollOptions {
  id: string;
  /** Times in milliseconds; `interval` is the pause after each look. */
  maxTime: number;
  interval: number;
  /** The least number of looks, however slow the answers are. */
  minRetries?: number;
  /** False once nobody waits for the job any more. */
  isWanted: () => boolean;
}

type Translate = (text: string, values?: Record<string, string>) => string;

const STAGES: Partial<Record<string, string>> = { upload: '上传', clone: '克隆', preview: '预览' };

const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

function toFailure(
  { stage, message }: NonNullable<VoiceCloneResult['error']>,
  translate: Translate,
): Error {
  const name = STAGES[stage];
  if (!name) return new Error(message || translate('上传音频文件失败'));
  return new Error(
    translate('{{stage}}音频失败: {{error}}', { stage: translate(name), error: message }),
  );
}

/**
 * Looks at a clone job until it has ended. What the job itself says counts at once, a failed
 * request only when it was the last. It gives nothing once nobody waits.
 */
export async function pollCloneJob(
  fetch: (id: string) => Promise<VoiceCloneResult>,
  { id, maxTime, interval, minRetries = 3, isWanted }: PollOptions,
  translate: Translate,
): Promise<VoiceCloneResult | undefined> {
  const start = Date.now();
  let lastFailure: { error: unknown } | undefined;

  for (let looks = 0; Date.now() - start < maxTime || looks < minRetries; looks++) {
    let result: VoiceCloneResult | undefined;
    lastFailure = undefined;
    try {
      result = await fetch(id);
      if (!result) lastFailure = { error: new Error(translate('上传音频文件失败')) };
    } catch (error) {
      lastFailure = { error };
    }
    if (!isWanted()) return undefined;
    if (result?.previewAudioUrl) return result;
    if (result?.error) throw toFailure(result.error, translate);
    await wait(interval);
    if (!isWanted()) return undefined;
  }
  throw lastFailure ? lastFailure.error : new Error(translate('请求超时'));
}
