import { getFailureMessage, messageIdsWithRunningUpload, trackRunningUpload } from '@/ai';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { parseMessageContent } from '@/model';
import { checkLocalFileExists } from '@/platform/audio';
import { toast } from '@/platform/toast';
import { MessageRepository } from '@/store';
import { prepareAndUploadImage } from './prepareImageForUpload';
import { deleteMessageImageCopy } from './imageCopies';
import { IMAGE_REFUSED_TEXT, uploadAndModerateImage } from './imageModeration';
import { getLocalMediaUri, getRecognitionJobId } from './mediaContent';
import { MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaProcessingConfig';
import { pollRecognitionResult } from './pollRecognitionResult';
import type {
  MediaMessageContent,
  MediaMessageIdAndType,
  MediaToTextConverterOptions,
  MediaToTextRetryOutcome,
  StoredMediaFile,
} from './types';
import { uploadAndRecognize } from './uploadAndRecognize';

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
  return trackRunningUpload(id, async () => {
    try {
      return await continueAtFailedStep(input, message);
    } catch (error) {
      if (signal.aborted) return 'skipped';
      const { textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
      const errorMsg = getFailureMessage(error, textKeys.notUnderstood);
      await input.updateRecognitionMessage(id, { status: 'failed', errorMsg });
      return 'failed';
    }
  });
}

/** Continues with the first step that has not succeeded yet. Rejects if no job can be started. */
async function continueAtFailedStep(
  input: MediaToTextConverterOptions,
  message: MediaMessageIdAndType,
): Promise<MediaToTextRetryOutcome> {
  const { id, type } = message;
  const action = await readMediaContent(message);
  if (!action) return 'skipped';

  const unfinishedJobId = getRecognitionJobId(action);
  if (unfinishedJobId) {
    await input.updateRecognitionMessage(id, { status: 'recognizing', errorMsg: undefined });
    return waitForTextAndRequestReply(input, message, unfinishedJobId);
  }

  const uri = await findLocalFile(action);
  if (!uri) {
    toast.error(i18n.t(MEDIA_PROCESSING_CONFIG_BY_TYPE[type].textKeys.fileMissingOnRetry));
    return 'fileMissing';
  }

  let uploaded: StoredMediaFile | undefined;
  if (action.type === 'user_image' && action.auditPending) {
    await input.updateRecognitionMessage(id, { status: 'uploading', errorMsg: undefined });
    uploaded = await prepareAndUploadImage(uri, uploadAndModerateImage);
    if (!uploaded) {
      // Groups lack `removeLocalMessage`. Throw, so that the message is marked as failed.
      if (!input.removeLocalMessage) throw new Error(IMAGE_REFUSED_TEXT);
      input.removeLocalMessage(id);
      void deleteMessageImageCopy(id);
      return 'failed';
    }
    await input.updateRecognitionMessage(id, { auditPending: false });
  }

  const jobId = await uploadAndRecognize(input, message, { uri, uploaded });
  return waitForTextAndRequestReply(input, message, jobId);
}

async function readMediaContent({
  id,
  type,
}: MediaMessageIdAndType): Promise<MediaMessageContent | undefined> {
  const stored = await MessageRepository.getById(id);
  const action = stored && parseMessageContent(stored.content);
  const isMedia = action?.type === 'user_image' || action?.type === 'user_voice';
  return isMedia && action.type === type ? action : undefined;
}

/** Returns the URI of the image or recording on this device. Undefined if the file is gone. */
async function findLocalFile(action: MediaMessageContent): Promise<string | undefined> {
  const uri = getLocalMediaUri(action);
  if (!uri) return undefined;
  const exists = await checkLocalFileExists(uri).catch(() => false);
  return exists ? uri : undefined;
}

async function waitForTextAndRequestReply(
  input: MediaToTextConverterOptions,
  message: MediaMessageIdAndType,
  jobId: string,
): Promise<MediaToTextRetryOutcome> {
  // If there is no text, `pollRecognitionResult` has marked the message as failed.
  const isRecognized = await pollRecognitionResult(input, message, jobId);
  if (!isRecognized) return 'failed';
  // Read the message a second time, since it now contains the text of the image or recording. If
  // the database fails, the app requests the reply later.
  const recognized = await MessageRepository.getById(message.id).catch(() => null);
  if (recognized) input.handleGenerateWithReplyMode(recognized);
  return 'recognized';
}
