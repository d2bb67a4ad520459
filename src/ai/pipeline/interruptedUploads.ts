import { getServerTime } from '@/core/api/serverTime';
import { kindsThat, readContent, type LocalMessage, type StoredAction } from '@/model';

const MEDIA = kindsThat('isMedia');

/** Shown as it is, in every interface language. */
const INTERRUPTED = '上傳已中斷，請重試';

/**
 * The messages whose image or recording this run of the app is uploading or having understood.
 * Whoever works on one adds its id, and takes it out at the end.
 */
export const mediaInWorkIds = new Set<string>();

/** After so long nobody is at work on a picture any more. */
const LONGEST_WORK_MS = 60_000;

/**
 * Another device has just sent the picture and is having it understood. Such a picture has only its
 * key in the storage; of its own pictures a device knows the file, too.
 */
const isInWorkElsewhere = ({ createdAt }: LocalMessage, action: StoredAction): boolean =>
  action.type === 'user_image' &&
  Boolean(action.qiniuUrl) &&
  action.imageUri === action.qiniuUrl &&
  getServerTime() - createdAt < LONGEST_WORK_MS;

/** How far the work on an image or a recording of the user has come. */
function getMediaStatus({ role, content }: LocalMessage): string | undefined {
  if (role !== 'user') return undefined;
  const action = readContent(content);
  return MEDIA.has(action.type) && 'status' in action ? action.status : undefined;
}

/** An image or a recording of the user that, by its content, is not understood yet. */
export const isBeingUnderstood = (message: LocalMessage): boolean =>
  ['uploading', 'recognizing'].includes(getMediaStatus(message) ?? '');

/** Whether a role can know what the message says. What has failed may still be understood later. */
export const isUnderstood = (message: LocalMessage): boolean =>
  !isBeingUnderstood(message) && getMediaStatus(message) !== 'failed';

/**
 * An image or a recording whose upload or recognition ended with the app failed, and can be sent
 * again. As long as it seems to be under way, the role does not answer. What another device is at
 * work on is a picture like any other here.
 */
export function normalizeInterruptedImageUploads(messages: readonly LocalMessage[]): {
  updatedMessages: LocalMessage[];
  hasUnfinishedUpload: boolean;
} {
  let hasUnfinishedUpload = false;
  const updatedMessages = messages.map((message) => {
    if (!isBeingUnderstood(message) || mediaInWorkIds.has(message.id)) return message;
    hasUnfinishedUpload = true;
    const action = readContent(message.content);
    if (isInWorkElsewhere(message, action)) {
      return { ...message, content: JSON.stringify({ ...action, status: undefined }) };
    }
    const failed = { ...action, status: 'failed', errorMsg: INTERRUPTED };
    return { ...message, content: JSON.stringify(failed) };
  });
  return { updatedMessages, hasUnfinishedUpload };
}
