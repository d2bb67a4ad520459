import { kindsThat, readContent, type LocalMessage } from '@/model';

const MEDIA = kindsThat('isMedia');

/** Shown as it is, in every interface language. */
const INTERRUPTED = '上傳已中斷，請重試';

/**
 * The messages whose image or recording this run of the app is uploading or having understood.
 * Whoever works on one adds its id, and takes it out at the end.
 */
export const mediaInWorkIds = new Set<string>();

/** An image or a recording of the user that, by its content, is not understood yet. */
export function isBeingUnderstood({ role, content }: LocalMessage): boolean {
  if (role !== 'user') return false;
  const action = readContent(content);
  const status = 'status' in action ? action.status : undefined;
  return MEDIA.has(action.type) && (status === 'uploading' || status === 'recognizing');
}

/**
 * An image or a recording whose upload or recognition ended with the app failed, and can be sent
 * again. As long as it seems to be under way, the role does not answer.
 */
export function normalizeInterruptedImageUploads(messages: readonly LocalMessage[]): {
  updatedMessages: LocalMessage[];
  hasUnfinishedUpload: boolean;
} {
  let hasUnfinishedUpload = false;
  const updatedMessages = messages.map((message) => {
    if (!isBeingUnderstood(message) || mediaInWorkIds.has(message.id)) return message;
    hasUnfinishedUpload = true;
    const failed = { ...readContent(message.content), status: 'failed', errorMsg: INTERRUPTED };
    return { ...message, content: JSON.stringify(failed) };
  });
  return { updatedMessages, hasUnfinishedUpload };
}
