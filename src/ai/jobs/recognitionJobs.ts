import { apiClient, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { DEFAULT_AUDIT_GROUP_ID, type StoredFile } from '@/core/uploads';
import type { AiJobDetails } from './pollResult';

/** Where the user has added the image: to a moment (a post in the feed) or to a chat. */
export enum ImageUsage {
  Moment = 'moment',
  Chat = 'chat',
}

interface SubmittedJob {
  id: string;
}

/**
 * Submits a job that describes an image.
 *
 * @param promptSuffix An additional instruction for the model.
 * @param idempotencyKey Repeated requests with the same key return the same job.
 */
export const postAiImageUnderstand = (
  image: StoredFile,
  usage: ImageUsage,
  promptSuffix?: string,
  idempotencyKey?: string,
): Promise<SubmittedJob> =>
  apiClient.post(
    '/v1/ai/image/understand/async',
    {
      image,
      usage,
      promptSuffix: promptSuffix || undefined,
      groupId: DEFAULT_AUDIT_GROUP_ID,
      scene: 'image',
      idempotencyKey,
    },
    { needs: 'id', isRepeatable: idempotencyKey !== undefined },
  );

/**
 * Fetches the state of a job that describes an image, and the description once the job has ended.
 */
export const getAiImageUnderstandResult = (id: string): Promise<AiJobDetails> =>
  apiClient.get('/v1/ai/image/understand/details', { id }, WITHOUT_ERROR_TOASTS);

/**
 * Submits a job that transcribes a recording.
 *
 * @param voiceFormat The file extension.
 * @param idempotencyKey Repeated requests with the same key return the same job.
 */
export const postAiVoiceUnderstand = (
  audio: StoredFile,
  voiceFormat: string,
  idempotencyKey?: string,
): Promise<SubmittedJob> =>
  apiClient.post(
    '/v1/ai/chat/asr/async',
    { audio, voiceFormat: voiceFormat || 'aac', idempotencyKey },
    { needs: 'id', isRepeatable: idempotencyKey !== undefined },
  );

/** Fetches the state of a transcription, and the text once the job has ended. */
export const getAiVoiceUnderstandResult = (id: string): Promise<AiJobDetails> =>
  apiClient.get('/v1/ai/chat/asr/details', { id }, WITHOUT_ERROR_TOASTS);
