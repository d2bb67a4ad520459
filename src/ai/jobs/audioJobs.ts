import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSoundKey } from '@/core/uploads';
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

/** Lets several attempts to convert the same text share one job, so that the user pays only once. */
interface SharedTextToSpeechJob {
  /** A key that all attempts share. If the earlier job has failed, the server starts a new job. */
  idempotencyKey: string;
  /**
   * The last value that `onJob` has received. If set, the app waits for this job instead of
   * starting a new job.
   */
  jobId?: string;
  /**
   * Called with the job's id when the backend has accepted the job, and with undefined if the job
   * fails for good. Store this value for the next attempt, even if it is undefined.
   */
  onJob: (jobId: string | undefined) => void;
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

/** Fetches the duration of an audio file in seconds. `key` is its path in the file storage. */
export const getAiAudioDuration = (key: string): Promise<{ duration: number }> =>
  apiClient.get('/v1/ai/chat/tts/estimate-duration', { key }, WITHOUT_ERROR_TOASTS);

/**
 * Converts text to speech. Rejects if the job fails, or is still running after the timeout. Without
 * `sharedJob`, each call pays for a new job.
 */
export async function getAiAudioAsync(
  text: string,
  voice: string,
  sharedJob?: SharedTextToSpeechJob,
): Promise<TextToSpeechResult> {
  const id =
    sharedJob?.jobId ?? (await startTextToSpeechJob(text, voice, sharedJob?.idempotencyKey));
  sharedJob?.onJob(id);
  try {
    const url = await pollResult(fetchTextToSpeechJobDetails, {
      ...TEXT_TO_SPEECH_POLLING_TIMING,
      id,
    });
    const { duration } = await getAiAudioDuration(getSoundKey(url));
    return { data: url, duration };
  } catch (error) {
    // If the job has failed for good, remove its id, so that the next attempt submits a new job. An
    // unreadable audio file also counts as such a failure.
    if (isPermanentJobError(error)) sharedJob?.onJob(undefined);
    throw error;
  }
}
