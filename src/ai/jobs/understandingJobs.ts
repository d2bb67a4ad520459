import { apiClient, QUIETLY } from '@/core/api';
import { DEFAULT_AUDIT_GROUP_ID } from '@/core/uploads';
import type { JobDetails } from './pollResult';

/** Where an image is shown. */
export enum ImageUsage {
  Moment = 'moment',
  Chat = 'chat',
}

/** The record of an uploaded object, sent on just as the storage service gave it. */
type UploadedFileRecord = object;

/** What is asked for once more with the same key, because the answer was lost, is the same job. */
type Key = string | undefined;

interface SubmittedJob {
  id: string;
}

/** Has an image described. The suffix is one more instruction for the model. */
export const postAiImageUnderstand = (
  image: UploadedFileRecord,
  usage: ImageUsage,
  promptSuffix?: string,
  idempotencyKey?: Key,
): Promise<SubmittedJob> =>
  apiClient.post(
    '/v1/ai/image/understand/async',
    {
      image,
      usage,
      ...(promptSuffix ? { promptSuffix } : {}),
      groupId: DEFAULT_AUDIT_GROUP_ID,
      scene: 'image',
      idempotencyKey,
    },
    { needs: 'id', isRepeatable: idempotencyKey !== undefined },
  );

export const getAiImageUnderstandResult = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/image/understand/details', { id }, QUIETLY);

/** Has a recording written down. The format is the file's extension. */
export const postAiVoiceUnderstand = (
  audio: UploadedFileRecord,
  voiceFormat: string,
  idempotencyKey?: Key,
): Promise<SubmittedJob> =>
  apiClient.post(
    '/v1/ai/chat/asr/async',
    { audio, voiceFormat: voiceFormat || 'aac', idempotencyKey },
    { needs: 'id', isRepeatable: idempotencyKey !== undefined },
  );

export const getAiVoiceUnderstandResult = (id: string): Promise<JobDetails> =>
  apiClient.get('/v1/ai/chat/asr/details', { id }, QUIETLY);
