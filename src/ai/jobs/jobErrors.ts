import {
  getServerError,
  isApiFailure,
  isRejectedByServer,
  PERMANENT_ERROR_STATUSES,
  SERVER_ERROR_TEXT,
} from '@/core/api';

/** An error after which a job cannot succeed, so repeating the request is useless. */
interface NonRetryableJobError extends Error {
  isBusinessError: true;
}

const MODERATION_REJECTION_ERROR_TEXT = 'audit rejected';
export const UNKNOWN_ERROR_TRANSLATION_KEY = '系统未知错误';

export class JobFailedError extends Error implements NonRetryableJobError {
  readonly isBusinessError = true;
  override readonly name = 'JobFailedError';
}

/** Thrown when the app stops waiting for a job that is still running on the backend. */
export class JobStillRunningError extends Error {
  override readonly name = 'JobStillRunsError';

  constructor() {
    super('请求超时');
  }
}

/** Thrown when moderation refuses the request or the model's response. */
export class AuditRejectError extends Error implements NonRetryableJobError {
  readonly isBusinessError = true;
  override readonly name = 'AuditRejectError';

  constructor(readonly rejectWarning?: string) {
    super(MODERATION_REJECTION_ERROR_TEXT);
  }
}

export const isNonRetryableJobError = (value: unknown): value is NonRetryableJobError =>
  value instanceof Error && (value as Partial<NonRetryableJobError>).isBusinessError === true;

/** Whether to give up on a job: the job has failed, or the server refuses to return its result. */
export const isPermanentJobError = (error: unknown): boolean =>
  isNonRetryableJobError(error) || isRejectedByServer(error, PERMANENT_ERROR_STATUSES);

/**
 * Returns why a job has failed, for the log and for analytics. The message of a `JobFailedError`
 * may quote the private chat, so only its name is returned.
 */
export function getLoggableReason(failure: unknown): string {
  if (!(failure instanceof Error)) return 'refused';
  return failure instanceof JobFailedError ? failure.name : failure.message;
}

/**
 * Whether moderation has refused a request. Compares the message instead of the class, because
 * `toJobError` creates a plain `Error` if the server returns this message.
 */
export const isAuditRejectError = (value: unknown): value is Error =>
  value instanceof Error && value.message === MODERATION_REJECTION_ERROR_TEXT;

const isNonEmptyString = (value: unknown): value is string =>
  typeof value === 'string' && value !== '';

/**
 * Converts a failed request to an `Error`. The message is the server's reason, if the server has
 * given a reason. The cause is the original failure.
 */
export function toJobError(failure: unknown): Error {
  if (failure instanceof Error && !isApiFailure(failure)) return failure;
  const { status, message, error } = getServerError(failure);
  const defaultReason = status ? SERVER_ERROR_TEXT : (failure as Error | undefined)?.message;
  const reason = [message, error, failure, defaultReason].find(isNonEmptyString);
  return new Error(reason ?? UNKNOWN_ERROR_TRANSLATION_KEY, { cause: failure });
}
