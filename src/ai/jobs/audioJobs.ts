import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { QINIU_MEDIA_URLS as SOUND_BASE_URL } from '@/core/uploads';
import { isPermanentJobError } from './jobErrors';
import { pollResult, type AiJobDetails } from './pollResult';

/** The speech model to request from the backend. If unset, the backend uses its default model. */
const TEXT_TO_SPEECH_MODEL = process.env.EXPO_PUBLIC_TTS_MODEL;

const TEXT_TO_SPEECH_POLLING_TIMING = { interval: 2500, maxTime: 10_000, minRetries: 3 };

interface TextToSpeechResult {
  /** The URL of the audio file. */
  data: string;
  /** In seconds. */
  duration: number;
}

interface TextToSpeechOptions {
  /**
   * The idempotency key. Use the same key for all attempts to convert a text: the server then
   * charges only once. If the earlier job has failed, the same key starts a new job.
   */
  idempotencyKey?: string;
  /**
   * The id of the job from an earlier attempt: the last value that `onJob` has received. If set,
   * the app waits for this job instead of paying for a new one.
   */
  jobId?: string;
  /**
   * Called with the job's id when the backend has accepted the job, and with undefined if the job
   * fails for good. Store this value, and pass it as `jobId` in the next attempt.
   */
  onJob?: (jobId: string | undefined) => void;
}

/**
 * Removes text in parentheses, such as stage directions, so that the voice does not read it aloud.
 */
export function removeParentheses(text: string): string {
  if (!text.trim()) return text;
  return text
    .replace(/（[^）]*）/g, '')
    .replace(/\([^)]*\)/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

async function startTextToSpeechJob(
  text: string,
  voice: string,
  idempotencyKey?: string,
): Promise<string> {
  const spokenText = removeParentheses(text) || text;
  const body = { model: TEXT_TO_SPEECH_MODEL, text: spokenText, voice, idempotencyKey };
  const { id } = await apiClient.post<{ id: string }>('/v1/ai/chat/tts/async', body, {
    needs: 'id',
    isRepeatable: idempotencyKey !== undefined,
  });
  return id;
}

const fetchTextToSpeechJobDetails = (id: string): Promise<AiJobDetails> =>
  apiClient.get('/v1/ai/chat/tts/details', { id }, WITHOUT_ERROR_TOASTS);

/** Fetches the duration of a stored audio file, in seconds. */
export const getAiAudioDuration = (key: string): Promise<{ duration: number }> =>
  apiClient.get('/v1/ai/chat/tts/estimate-duration', { key });

/** Converts text to speech. Rejects if the job fails, or is still running after the timeout. */
export async function getAiAudioAsync(
  text: string,
  voice: string,
  { jobId, idempotencyKey, onJob }: TextToSpeechOptions = {},
): Promise<TextToSpeechResult> {
  const id = jobId ?? (await startTextToSpeechJob(text, voice, idempotencyKey));
  onJob?.(id);
  try {
    const url = await pollResult(fetchTextToSpeechJobDetails, {
      ...TEXT_TO_SPEECH_POLLING_TIMING,
      id,
    });
    const storageKey = url.replace(SOUND_BASE_URL, '');
    const { duration } = await getAiAudioDuration(storageKey);
    return { data: url, duration };
  } catch (error) {
    // If the job has failed for good, remove its id, so that the next attempt submits a new job. An
    // unreadable audio file also counts as such a failure.
    if (isPermanentJobError(error)) onJob?.(undefined);
    throw error;
  }
}
