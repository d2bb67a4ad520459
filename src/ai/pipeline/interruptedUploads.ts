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

/** Ids of messages whose image or recording this device is uploading or converting to text. */
export const messageIdsWithRunningUpload = new Set<string>();

/**
 * Calls `upload`, which uploads a message's image or recording and converts it to text. Until
 * `upload` ends, the message does not count as interrupted.
 */
export async function trackRunningUpload<Result>(
  messageId: string,
  upload: () => Promise<Result>,
): Promise<Result> {
  messageIdsWithRunningUpload.add(messageId);
  try {
    return await upload();
  } finally {
    messageIdsWithRunningUpload.delete(messageId);
  }
}

/**
 * If an image from another device is still being recognised after this time, the recognition counts
 * as interrupted.
 */
const IMAGE_RECOGNITION_TIMEOUT_MS = 60_000;

/**
 * Whether another device may still be waiting for the AI's description of the image. For images
 * from other devices, `imageUri` is the storage key (`qiniuUrl`) instead of a local file.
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
 * Whether the user's image or recording has the status "uploading" or "recognizing". If the app was
 * closed in the meantime, this status is outdated until `normalizeInterruptedImageUploads` corrects
 * it.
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
 * Marks interrupted uploads and recognitions as failed, so that the user can retry.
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
