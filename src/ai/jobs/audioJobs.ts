import {
  apiClient,
  isRejectedByServer,
  PERMANENT_ERROR_STATUSES,
  WITHOUT_ERROR_TOASTS,
} from '@/core/api';
import { QINIU_MEDIA_URLS } from '@/core/uploads';
import { isBusinessError } from './jobErrors';
import { pollResult, type JobDetails } from './pollResult';

/** The backend's name of the speech model. If it is not set, the backend uses its default model. */
const SPEECH_MODEL = process.env.EXPO_PUBLIC_TTS_MODEL;

const SPEECH_POLLING = { interval: 2500, maxTime: 10_000, minRetries: 3 };

interface SpeechResult {
  /** The URL of the audio file. */
  data: string;
  /** In seconds. */
  duration: number;
}

interface SpeechOptions {
  /** If the response is lost, repeating the request with the same key does not cost anything. */
  idempotencyKey?: string;
  /**
   * The id of a job that was submitted earlier. The app only waits for that job, so the text is not
   * paid for twice.
   */
  jobId?: string;
  /**
   * Called with the job's id once the backend has accepted the job, and with undefined if the job
   * has failed, so that waiting for it again is useless.
   */
  onJob?: (jobId: string | undefined) => void;
}

/** Removes text in parentheses, such as stage directions, which is not meant to be spoken. */
export function removeParentheses(text: string): string {
  if (!text.trim()) return text;
  return text
    .replace(/（[^）]*）/g, '')
    .replace(/\([^)]*\)/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

async function submitSpeechJob(
  text: string,
  voice: string,
  idempotencyKey?: string,
): Promise<string> {
  const spokenText = removeParentheses(text) || text;
  const body = { model: SPEECH_MODEL, text: spokenText, voice, idempotencyKey };
  const { id } = await apiClient.post<{ id: string }>('/v1/ai/chat/tts/async', body, {
    needs: 'id',
    isRepeatable: idempotencyKey !== undefined,
  });
  return id;
}

const fetchSpeechJobDetails = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/chat/tts/details', { id }, WITHOUT_ERROR_TOASTS);

/** Fetches the duration of a stored audio file, in seconds. */
export const getAiAudioDuration = (key: string): Promise<{ duration: number }> =>
  apiClient.get('/v1/ai/chat/tts/estimate-duration', { key });

/** Has a text spoken by a voice. Rejects if the job fails, or still runs after the timeout. */
export async function getAiAudioAsync(
  text: string,
  voice: string,
  { jobId, idempotencyKey, onJob }: SpeechOptions = {},
): Promise<SpeechResult> {
  const id = jobId ?? (await submitSpeechJob(text, voice, idempotencyKey));
  onJob?.(id);
  try {
    const data = await pollResult(fetchSpeechJobDetails, { ...SPEECH_POLLING, id });
    const { duration } = await getAiAudioDuration(data.replace(QINIU_MEDIA_URLS, ''));
    return { data, duration };
  } catch (error) {
    const isPermanent =
      isBusinessError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
    if (isPermanent) onJob?.(undefined);
    throw error;
  }
}
