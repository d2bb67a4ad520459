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
import { MEDIA_PROCESSING_CONFIG_BY_TYPE } from './mediaProcessingConfig';
import type {
  MediaMessageChanges,
  MediaMessageIdAndType,
  MediaToTextConverterOptions,
  MediaType,
} from './types';

const POLL_TIMING = { maxTime: IMAGE_POLL_MAX_TIME, interval: IMAGE_POLL_INTERVAL };

/**
 * Waits for the job that converts an image or a recording to text, and stores the text. Never
 * rejects: if the job fails, marks the message as failed and resolves to false.
 */
export async function pollRecognitionResult(
  input: MediaToTextConverterOptions,
  message: MediaMessageIdAndType,
  jobId: string,
): Promise<boolean> {
  const { id: messageId, type } = message;
  const { getResult } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const signal = getSessionSignal();
  let completion: string;
  try {
    completion = await pollResult(getResult, { ...POLL_TIMING, id: jobId });
  } catch (error) {
    if (!signal.aborted) await markAsFailedAndShowError(input, message, error);
    return false;
  }
  if (signal.aborted) return false;
  await input.updateRecognitionMessage(messageId, { status: 'completed', completion });
  if (type === 'user_image') void deleteMessageImageCopy(messageId);
  return true;
}

async function markAsFailedAndShowError(
  { updateRecognitionMessage }: MediaToTextConverterOptions,
  { id: messageId, type }: MediaMessageIdAndType,
  error: unknown,
): Promise<void> {
  const { jobField } = MEDIA_PROCESSING_CONFIG_BY_TYPE[type];
  const errorMsg = getMediaToTextErrorMessage(error, type);
  const failure: MediaMessageChanges = { status: 'failed', errorMsg };
  // If the job has ended, remove its id from the message, so that a retry starts a new job. Keep
  // the id of a running job, so that a retry waits for it and the user does not pay twice.
  if (isRecognitionJobFailure(error)) failure[jobField] = undefined;
  await updateRecognitionMessage(messageId, failure);
  showErrorToast(error, errorMsg);
}

/** Returns why a file was not converted to text, in the user's language. */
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
