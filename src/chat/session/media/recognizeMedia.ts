import {
  IMAGE_POLL_INTERVAL,
  IMAGE_POLL_MAX_TIME,
  getFailureMessage,
  isAuditRejectError,
  isNonRetryableJobError,
  pollResult,
} from '@/ai';
import { isRejectedByServer, PERMANENT_ERROR_STATUSES, showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { deleteMessageImageCopy } from './imageCopies';
import { MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaKinds';
import type {
  MediaMessageChanges,
  MediaMessageIdAndType,
  MediaToTextConverterOptions,
  MediaType,
  StoredMediaFile,
} from './types';

/*
 * Converts an image or a recording to text ("recognition") in two steps: `uploadAndRecognize`
 * starts a job on the server, and `pollRecognitionResult` waits for it. The progress is stored in
 * the message, so that the work continues when the chat is closed, and can be retried after a
 * restart.
 *
 * The steps report failures differently. If no job could be started, `uploadAndRecognize` throws an
 * error, and the caller marks the message as failed, with its own text. If the job fails,
 * `pollRecognitionResult` marks the message itself, because it must also decide whether a retry
 * continues the same job.
 */

interface MediaFile {
  /** The URI of the file on this device. */
  uri: string;
  /**
   * The storage server's record of the file. Set if the file was already uploaded for moderation,
   * so that the file is not uploaded again.
   */
  uploaded?: StoredMediaFile;
}

/**
 * Uploads the file if necessary, and starts the job that converts it to text. Resolves to the job's
 * id. Rejects if a step fails. The caller must then mark the message as failed.
 */
export async function uploadAndRecognize(
  {
    updateRecognitionMessage: updateMessage,
    refetchAssets,
    languageCode,
  }: MediaToTextConverterOptions,
  { id: messageId, type }: MediaMessageIdAndType,
  { uri, uploaded }: MediaFile,
): Promise<string> {
  const { submit, jobField, textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  await updateMessage(messageId, { status: 'uploading', errorMsg: undefined });
  const file = uploaded ?? (await uploadMediaFile(uri, type));
  await updateMessage(messageId, { status: 'uploading', qiniuUrl: file.key });
  const job = await submit(file, { uri, messageId, languageCode });
  if (!job?.id) throw new Error(textKeys.notSubmitted);
  await updateMessage(messageId, { [jobField]: job.id, status: 'recognizing' });
  refetchAssets();
  return job.id;
}

async function uploadMediaFile(uri: string, type: MediaType): Promise<StoredMediaFile> {
  const { upload: send, textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const reply = await send(uri);
  if (!reply?.success || !reply.file) throw new Error(textKeys.notUploaded);
  return reply.file;
}

const POLL_TIMING = { maxTime: IMAGE_POLL_MAX_TIME, interval: IMAGE_POLL_INTERVAL };

/**
 * Waits for a job, and stores the recognized text in the message. Resolves to whether the job has
 * succeeded. Never rejects: if the job fails, marks the message as failed and shows a toast.
 */
export async function pollRecognitionResult(
  input: MediaToTextConverterOptions,
  message: MediaMessageIdAndType,
  jobId: string,
): Promise<boolean> {
  const { id: messageId, type } = message;
  const { getResult } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const signal = getSessionSignal();
  try {
    const completion = await pollResult(getResult, { ...POLL_TIMING, id: jobId });
    await input.updateRecognitionMessage(messageId, { status: 'completed', completion });
    if (type === 'user_image') void deleteMessageImageCopy(messageId);
    return true;
  } catch (error) {
    if (!signal.aborted) await showJobFailure(input, message, error);
    return false;
  }
}

async function showJobFailure(
  { updateRecognitionMessage: updateMessage }: MediaToTextConverterOptions,
  { id: messageId, type }: MediaMessageIdAndType,
  error: unknown,
): Promise<void> {
  const { jobField } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const errorMsg = getMediaToTextErrorMessage(error, type);
  const failure: MediaMessageChanges = { status: 'failed', errorMsg };
  // If the job has ended, remove its id from the message, so that a retry starts a new job. Keep
  // the id of a running job, so that a retry waits for it and the user does not pay twice.
  if (isRecognitionJobFailure(error)) failure[jobField] = undefined;
  await updateMessage(messageId, failure);
  showErrorToast(error, errorMsg);
}

/** Returns the text that tells the user why a file was not converted to text. */
function getMediaToTextErrorMessage(error: unknown, type: MediaType): string {
  const { textKeys } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const lacksReadableReason =
    isAuditRejectError(error) || (isNonRetryableJobError(error) && !error.message);
  return lacksReadableReason
    ? i18n.t(textKeys.refused)
    : getFailureMessage(error, textKeys.notUnderstood);
}

/** Whether the job has failed on the server. After other errors, the job may still be running. */
const isRecognitionJobFailure = (error: unknown): boolean =>
  isNonRetryableJobError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
