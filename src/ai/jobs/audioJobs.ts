import { apiClient, FINAL_ANSWERS, isRefused, QUIETLY } from '@/core/api';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { isBusinessError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

/** The name under which the backend knows the speaking model; without one it takes its own. */
const SPEECH_MODEL = process.env.EXPO_PUBLIC_TTS_MODEL;

const SPEECH_POLLING = { interval: 2500, maxTime: 10_000, minRetries: 3 };

interface SpokenText {
  /** Where the audio can be loaded from. */
  data: string;
  /** Seconds. */
  duration: number;
}

interface SpeechOptions {
  /** The same words asked for once more, because the answer was lost, are not paid for twice. */
  idempotencyKey?: string;
  /** A job that was submitted before and not seen to its end; the text is not paid for twice. */
  jobId?: string;
  /** Told the job that a later try can ask for, or nothing once it cannot help any more. */
  onJob?: (jobId: string | undefined) => void;
}

/** The text without what stands in parentheses, which is meant to be read and not to be said. */
export function removeParentheses(text: string): string {
  if (!text.trim()) return text;
  return text
    .replace(/（[^）]*）/g, '')
    .replace(/\([^)]*\)/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

async function submit(text: string, voice: string, idempotencyKey?: string): Promise<string> {
  const spoken = removeParentheses(text) || text;
  const body = { model: SPEECH_MODEL, text: spoken, voice, idempotencyKey };
  const { id } = await apiClient.post<{ id: string }>('/v1/ai/chat/tts/async', body, {
    needs: 'id',
    isRepeatable: idempotencyKey !== undefined,
  });
  return id;
}

const getDetails = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/chat/tts/details', { id }, QUIETLY);

/** The length of a stored sound, in seconds. */
export const getAiAudioDuration = (key: string): Promise<{ duration: number }> =>
  apiClient.get('/v1/ai/chat/tts/estimate-duration', { key });

/** Has a voice say a text. */
export async function getAiAudioAsync(
  text: string,
  voice: string,
  { jobId, idempotencyKey, onJob }: SpeechOptions = {},
): Promise<SpokenText> {
  const id = jobId ?? (await submit(text, voice, idempotencyKey));
  onJob?.(id);
  try {
    const data = await pollResult(getDetails, { ...SPEECH_POLLING, id });
    const { duration } = await getAiAudioDuration(data.replace(QINIU_MEDIA_URLS, ''));
    return { data, duration };
  } catch (error) {
    if (isBusinessError(error) || isRefused(error, FINAL_ANSWERS)) onJob?.(undefined);
    throw error;
  }
}
