import type { MediaMessageContent } from './types';

export const getLocalMediaUri = (action: MediaMessageContent): string | undefined =>
  (action.type === 'user_image' ? action.imageUri : action.url) || undefined;

/**
 * Returns the id of the job that converts the image or the recording to text. Undefined if no job
 * was started, or if the job has failed, because `pollRecognitionResult` then removes the id.
 */
export const getRecognitionJobId = (action: MediaMessageContent): string | undefined =>
  (action.type === 'user_image' ? action.imageId : action.voiceId) || undefined;
