import { getFailureMessage, messageIdsWithRunningUpload } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { checkImage } from '@/core/uploads';
import { parseMessageContent } from '@/model';
import { checkLocalFileExists } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { IMAGE_REFUSED_TEXT, removeUnsafeImageMessage } from './imageCopies';
import { getLocalMediaUri, MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaKinds';
import { pollRecognitionResult, uploadAndRecognize } from './recognizeMedia';
import { uploadImageWithoutMetadata } from './copyImageWithoutMetadata';
import type {
  MediaMessageContent,
  MediaMessageIdAndType,
  MediaToTextConverterOptions,
  MediaToTextRetryOutcome,
  MediaType,
  StoredMediaFile,
} from './types';

/**
 * Tries again to upload a failed image or recording and to convert it to text, and then requests
 * the role's reply. Never rejects: after a failure, the message is marked as failed again.
 */
export async function retryFailedMediaRecognition(
  input: MediaToTextConverterOptions,
  message: MediaMessageIdAndType,
): Promise<MediaToTextRetryOutcome> {
  const { id, type } = message;
  // Ignore a second press of the retry button, since a second job would cost money.
  if (messageIdsWithRunningUpload.has(id)) return 'skipped';
  const signal = getSessionSignal();
  messageIdsWithRunningUpload.add(id);
  try {
    const stored = await MessageRepository.getById(id);
    const action = stored && parseMessageContent(stored.content);
    if (!action || !isMediaMessageOfType(action, type)) return 'skipped';

    const job = await continueOrStartJob(input, id, action);
    if (job.kind !== 'running') return job.kind;
    // If there is no text, `pollRecognitionResult` has marked the message as failed.
    const isRecognized = await pollRecognitionResult(input, message, job.id);
    if (!isRecognized) return 'failed';
    // Read the message a second time, since it now contains the text of the image or recording.
    const recognized = await MessageRepository.getById(id);
    if (recognized) input.handleGenerateWithReplyMode(recognized);
    return 'recognized';
  } catch (error) {
    if (signal.aborted) return 'skipped';
    const { textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
    const errorMsg = getFailureMessage(error, textKeys.notUnderstood);
    // `updateRecognitionMessage` never rejects, so this function does not reject either.
    await input.updateRecognitionMessage(id, { status: 'failed', errorMsg });
    return 'failed';
  } finally {
    messageIdsWithRunningUpload.delete(id);
  }
}

const isMediaMessageOfType = (
  action: { type: string },
  type: MediaType,
): action is MediaMessageContent => action.type === type;

type RecognitionJob =
  | { kind: 'running'; id: string }
  /** The file is no longer on this device. The user has seen a toast. */
  | { kind: 'fileMissing' }
  /** Moderation has refused the image. The user has seen the reason. */
  | { kind: 'failed' };

/**
 * Returns the job that converts the file to text: the earlier job, if there is one, since it is
 * paid for. Otherwise, uploads the file (again) and starts a new job. Rejects if a step fails.
 */
async function continueOrStartJob(
  input: MediaToTextConverterOptions,
  messageId: string,
  action: MediaMessageContent,
): Promise<RecognitionJob> {
  const { type } = action;
  const earlierJobId = action.type === 'user_image' ? action.imageId : action.voiceId;
  if (earlierJobId) {
    await input.updateRecognitionMessage(messageId, { status: 'recognizing', errorMsg: undefined });
    return { kind: 'running', id: earlierJobId };
  }
  const uri = await findLocalFile(action);
  if (!uri) {
    toast.error(i18n.t(MEDIA_PROCESSING_CONFIG_BY_TYPE[type].textKeys.fileMissingOnRetry));
    return { kind: 'fileMissing' };
  }
  const mustModerate = action.type === 'user_image' && action.auditPending;
  const moderation = mustModerate ? await moderateImage(input, messageId, uri) : undefined;
  if (moderation?.kind === 'refused') return { kind: 'failed' };
  const file = { uri, uploaded: moderation?.file };
  return { kind: 'running', id: await uploadAndRecognize(input, { id: messageId, type }, file) };
}

/** Returns the URI of the image or recording on this device. Undefined if the file is gone. */
async function findLocalFile(action: MediaMessageContent): Promise<string | undefined> {
  const uri = getLocalMediaUri(action);
  if (!uri) return undefined;
  const exists = await checkLocalFileExists(uri).catch(() => false);
  return exists ? uri : undefined;
}

/**
 * Uploads an image for moderation. Returns the uploaded file, so that the image is not uploaded
 * twice.
 *
 * After a refusal, shows a toast. In a 1:1 chat, also removes the message. In a group, marks the
 * message as failed.
 */
async function moderateImage(
  { updateRecognitionMessage: updateMessage, removeLocalMessage }: MediaToTextConverterOptions,
  messageId: string,
  uri: string,
): Promise<{ kind: 'approved'; file: StoredMediaFile } | { kind: 'refused' }> {
  await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
  const { success, file } = await uploadImageWithoutMetadata(uri, checkImage);
  if (success) {
    await updateMessage(messageId, { auditPending: false });
    return { kind: 'approved', file };
  }
  if (removeLocalMessage) {
    removeUnsafeImageMessage(messageId, removeLocalMessage);
  } else {
    const errorMsg = i18n.t(IMAGE_REFUSED_TEXT);
    await updateMessage(messageId, { status: 'failed', errorMsg });
    toast.error(errorMsg);
  }
  return { kind: 'refused' };
}
