import { getServerTime } from '@/core/api/serverTime';
import {
  getMessageKindsWith,
  parseMessageContent,
  type LocalMessage,
  type MessageAction,
} from '@/model';

const MEDIA_TYPES = getMessageKindsWith('isMedia');

/**
 * "The upload was interrupted, please retry". Not translated, so all users see the Chinese text.
 */
const UPLOAD_INTERRUPTED_TEXT = '上傳已中斷，請重試';

/**
 * Ids of messages whose image or recording is being uploaded or recognised by this device. Callers
 * add the id before they start, and delete it afterwards. Empty after a restart.
 */
export const mediaMessageIdsInProgress = new Set<string>();

/** Max duration of the upload and recognition of an image on another device. */
const MAX_RECOGNITION_TIME_MS = 60_000;

/**
 * Whether another device may still be waiting for the recognition of the image. Images from other
 * devices have a storage key, but no local file.
 */
const isImageBeingRecognizedElsewhere = (
  { createdAt }: LocalMessage,
  action: MessageAction,
): boolean =>
  action.type === 'user_image' &&
  Boolean(action.qiniuUrl) &&
  action.imageUri === action.qiniuUrl &&
  getServerTime() - createdAt < MAX_RECOGNITION_TIME_MS;

/**
 * Returns the status of the upload or recognition of the user's image or recording. Returns
 * undefined for all other messages.
 */
function getMediaProcessingStatus({ role, content }: LocalMessage): string | undefined {
  if (role !== 'user') return undefined;
  const action = parseMessageContent(content);
  return MEDIA_TYPES.has(action.type) && 'status' in action ? action.status : undefined;
}

/** Whether an image or a recording of the user is marked as being uploaded or recognised. */
export const isBeingRecognized = (message: LocalMessage): boolean =>
  ['uploading', 'recognizing'].includes(getMediaProcessingStatus(message) ?? '');

/**
 * Whether the role can know the content of the message. False for images and recordings whose
 * recognition is in progress or has failed.
 */
export const isReadableByRole = (message: LocalMessage): boolean =>
  !isBeingRecognized(message) && getMediaProcessingStatus(message) !== 'failed';

/**
 * Marks images and recordings as failed if the app was closed during their upload or recognition,
 * so that the user can retry. Without this mark, the role would wait for them forever. If another
 * device may still be recognising an image, only removes the status of the image.
 */
export function normalizeInterruptedImageUploads(messages: readonly LocalMessage[]): {
  updatedMessages: LocalMessage[];
  hasUnfinishedUpload: boolean;
} {
  let hasUnfinishedUpload = false;
  const updatedMessages = messages.map((message) => {
    if (!isBeingRecognized(message) || mediaMessageIdsInProgress.has(message.id)) return message;
    hasUnfinishedUpload = true;
    const action = parseMessageContent(message.content);
    if (isImageBeingRecognizedElsewhere(message, action)) {
      return { ...message, content: JSON.stringify({ ...action, status: undefined }) };
    }
    const failed = { ...action, status: 'failed', errorMsg: UPLOAD_INTERRUPTED_TEXT };
    return { ...message, content: JSON.stringify(failed) };
  });
  return { updatedMessages, hasUnfinishedUpload };
}
