import {
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  getFailureMessage,
  isAuditRejectError,
  isFinalJobError,
  pollResult,
} from '@/ai';
import { isRejectedByServer, PERMANENT_ERROR_STATUSES, showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { deleteImageCopy } from './imageCopies';
import { MEDIA_KINDS } from './mediaKinds';
import { retryFailedRecognition } from './retryFailedRecognition';
import type {
  MediaChanges,
  MediaType,
  RecognitionHandlers,
  RecognitionInput,
  UploadedFile,
} from './types';

const POLL_TIMING = { maxTime: IMAGE_POLL_MAX_TIME, interval: IMAGE_POLL_INTERVAL };

async function uploadMediaFile(uri: string, type: MediaType): Promise<UploadedFile> {
  const { upload: send, texts } = MEDIA_KINDS[type];
  const reply = await send(uri);
  if (!reply?.success || !reply.file) throw new Error(texts.notUploaded);
  return reply.file;
}

/** Returns the text that tells the user why a file was not converted to text. */
function getJobFailureText(error: unknown, type: MediaType): string {
  const { texts } = MEDIA_KINDS[type];
  const lacksReadableReason =
    isAuditRejectError(error) || (isFinalJobError(error) && !error.message);
  return lacksReadableReason
    ? i18n.t(texts.refused)
    : getFailureMessage(error, texts.notUnderstood);
}

/** Whether the job has failed on the server. After other errors, the job may still be running. */
const hasJobEnded = (error: unknown): boolean =>
  isFinalJobError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);

/**
 * Creates functions that upload images and recordings and convert them to text ("recognition"). The
 * progress is stored in the message, so that the work continues when the chat is closed, and can be
 * retried after a restart. `RecognitionHandlers` describes how each function fails.
 */
export function createRecognition(input: RecognitionInput): RecognitionHandlers {
  const { updateRecognitionMessage: updateMessage, refetchAssets, languageCode } = input;

  /** Starts the job that converts the file to text. Does not wait for its result. */
  async function uploadAndStartJob(
    uri: string,
    messageId: string,
    type: MediaType,
    uploaded?: UploadedFile,
  ): Promise<string> {
    const { submit, jobField, texts } = MEDIA_KINDS[type];
    await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
    const file = uploaded ?? (await uploadMediaFile(uri, type));
    await updateMessage(messageId, { status: 'uploading', qiniuUrl: file.key });
    const jobId = (await submit(file, { uri, messageId, languageCode }))?.id;
    if (!jobId) throw new Error(texts.notSubmitted);
    await updateMessage(messageId, { [jobField]: jobId, status: 'recognizing' });
    refetchAssets();
    return jobId;
  }

  async function waitForJob(jobId: string, messageId: string, type: MediaType): Promise<boolean> {
    const { getResult, jobField } = MEDIA_KINDS[type];
    const signal = getSessionSignal();
    try {
      const completion = await pollResult(getResult, { ...POLL_TIMING, id: jobId });
      await updateMessage(messageId, { status: 'completed', completion });
      if (type === 'user_image') void deleteImageCopy(messageId);
      return true;
    } catch (error) {
      if (signal.aborted) return false;
      const errorMsg = getJobFailureText(error, type);
      const failure: MediaChanges = { status: 'failed', errorMsg };
      // If the job has ended, remove its id, so that a retry starts a new job. Keep the id of a
      // running job, so that a retry waits for it and the user does not pay twice.
      if (hasJobEnded(error)) failure[jobField] = undefined;
      await updateMessage(messageId, failure);
      showErrorToast(error, errorMsg);
      return false;
    }
  }

  const steps = { uploadAndRecognize: uploadAndStartJob, pollRecognitionResult: waitForJob };
  return {
    ...steps,
    retryRecognition: (messageId, type) =>
      retryFailedRecognition(messageId, type, { ...input, ...steps }),
  };
}
