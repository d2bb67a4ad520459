import { getServerTime } from '@/core/api/serverTime';
import {
  getMessageKindsWith,
  parseMessageContent,
  type LocalMessage,
  type ParsedMessageContent,
} from '@/model';

const MEDIA_MESSAGE_KINDS = getMessageKindsWith('isMedia');

/**
 * "The upload was interrupted, please retry". Not translated, so all users see the Chinese text.
 */
const UPLOAD_INTERRUPTED_TEXT = '上傳已中斷，請重試';

/**
 * Ids of messages whose image or recording this device is uploading or converting to text. Add the
 * id before the upload begins, and delete the id after the conversion or a failure. Unfinished
 * uploads and conversions whose id is missing here count as interrupted.
 */
export const messageIdsWithRunningUpload = new Set<string>();

/**
 * If an image from another device is still being recognised after this time, the recognition counts
 * as interrupted.
 */
const IMAGE_RECOGNITION_TIMEOUT_MS = 60_000;

/**
 * Whether the image was sent from another device less than a minute ago. That device may still be
 * waiting for the AI's description of the image. This device has no file of such an image, so
 * `imageUri` is the storage key (`qiniuUrl`).
 */
const isOtherDeviceProcessingImage = (
  { createdAt }: LocalMessage,
  action: ParsedMessageContent,
): boolean =>
  action.type === 'user_image' &&
  Boolean(action.qiniuUrl) &&
  action.imageUri === action.qiniuUrl &&
  getServerTime() - createdAt < IMAGE_RECOGNITION_TIMEOUT_MS;

/** Returns the status of the user's image or recording, such as "uploading" or "failed". */
function getMediaProcessingStatus({ role, content }: LocalMessage): string | undefined {
  if (role !== 'user') return undefined;
  const action = parseMessageContent(content);
  return MEDIA_MESSAGE_KINDS.has(action.type) && 'status' in action ? action.status : undefined;
}

/**
 * Whether the message says that its image or recording is being uploaded or recognised. If the app
 * was closed during this work, the message still says so until `normalizeInterruptedImageUploads`
 * corrects it.
 */
export const isMediaStillBeingProcessed = (message: LocalMessage): boolean =>
  ['uploading', 'recognizing'].includes(getMediaProcessingStatus(message) ?? '');

/**
 * Whether the role can read the message. The role can read images and recordings only after their
 * recognition has succeeded.
 */
export const isMessageReadyForAi = (message: LocalMessage): boolean =>
  !isMediaStillBeingProcessed(message) && getMediaProcessingStatus(message) !== 'failed';

/**
 * Marks images and recordings as failed if their upload or recognition was interrupted, so that the
 * user can retry. Does not mark images that another device may still be processing.
 * `updatedMessages` also contains all unchanged messages.
 */
export function normalizeInterruptedImageUploads(messages: readonly LocalMessage[]): {
  updatedMessages: LocalMessage[];
  hasUnfinishedUpload: boolean;
} {
  let hasUnfinishedUpload = false;
  const updatedMessages = messages.map((message) => {
    if (!isMediaStillBeingProcessed(message) || messageIdsWithRunningUpload.has(message.id))
      return message;
    hasUnfinishedUpload = true;
    const action = parseMessageContent(message.content);
    if (isOtherDeviceProcessingImage(message, action)) {
      return { ...message, content: JSON.stringify({ ...action, status: undefined }) };
    }
    const failed = { ...action, status: 'failed', errorMsg: UPLOAD_INTERRUPTED_TEXT };
    return { ...message, content: JSON.stringify(failed) };
  });
  return { updatedMessages, hasUnfinishedUpload };
}
