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
  MediaToTextInput,
  MediaToTextRetryOutcome,
  MediaType,
  StoredMediaFile,
} from './types';

/**
 * Tries again to upload a failed image or recording and to convert it to text, and then requests
 * the role's reply. Never rejects: after a failure, the message is marked as failed again.
 *
 * `moderateImage` and `pollRecognitionResult` mark the message themselves, and return the failure.
 * All other steps throw errors, and the `catch` below marks the message.
 */
export async function retryFailedMediaRecognition(
  input: MediaToTextInput,
  { id: messageId, type }: MediaMessageIdAndType,
): Promise<MediaToTextRetryOutcome> {
  // Ignore a second press of the retry button, since a second job would cost money.
  if (messageIdsWithRunningUpload.has(messageId)) return 'skipped';
  const signal = getSessionSignal();
  messageIdsWithRunningUpload.add(messageId);
  try {
    const message = await MessageRepository.getById(messageId);
    const action = message && parseMessageContent(message.content);
    if (!action || !isMediaMessageOfType(action, type)) return 'skipped';
    const outcome = await continueMediaRecognition(input, messageId, action);
    if (outcome !== 'recognized') return outcome;
    // Read the message a second time, since it now contains the text of the image or recording.
    const recognized = await MessageRepository.getById(messageId);
    if (recognized) input.handleGenerateWithReplyMode(recognized);
    return outcome;
  } catch (error) {
    if (signal.aborted) return 'skipped';
    const errorMsg = getFailureMessage(
      error,
      MEDIA_PROCESSING_CONFIG_BY_TYPE[type].texts.notUnderstood,
    );
    await input.updateRecognitionMessage(messageId, { status: 'failed', errorMsg });
    return 'failed';
  } finally {
    messageIdsWithRunningUpload.delete(messageId);
  }
}

const isMediaMessageOfType = (
  action: { type: string },
  type: MediaType,
): action is MediaMessageContent => action.type === type;

/**
 * Repeats the recognition from the first step that has not succeeded yet. Rejects if a step fails.
 */
async function continueMediaRecognition(
  input: MediaToTextInput,
  messageId: string,
  action: MediaMessageContent,
): Promise<MediaToTextRetryOutcome> {
  const { type } = action;
  const message = { id: messageId, type };
  const waitForResult = async (jobId: string): Promise<MediaToTextRetryOutcome> => {
    const isRecognized = await pollRecognitionResult(input, message, jobId);
    return isRecognized ? 'recognized' : 'failed';
  };

  const knownJobId = action.type === 'user_image' ? action.imageId : action.voiceId;
  if (knownJobId) {
    // Wait for the job that was already started, since it is paid for.
    await input.updateRecognitionMessage(messageId, { status: 'recognizing', errorMsg: undefined });
    return waitForResult(knownJobId);
  }

  const uri = await findLocalFile(action);
  if (!uri) {
    toast.error(i18n.t(MEDIA_PROCESSING_CONFIG_BY_TYPE[type].texts.fileMissingOnRetry));
    return 'fileMissing';
  }
  const mustModerate = action.type === 'user_image' && action.auditPending;
  const moderation = mustModerate ? await moderateImage(input, messageId, uri) : undefined;
  if (moderation?.kind === 'refused') return 'failed';
  const jobId = await uploadAndRecognize(input, message, { uri, uploaded: moderation?.file });
  return waitForResult(jobId);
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
  { updateRecognitionMessage: updateMessage, removeLocalMessage }: MediaToTextInput,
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
