import { getServerError, isApiFailure, SERVER_ERROR_TEXT } from '@/core/api';

/** An error with which the backend has ended a job. Repeating the request is useless. */
interface FinalJobError extends Error {
  isBusinessError: true;
}

const AUDIT_REJECTED_MESSAGE = 'audit rejected';
export const UNKNOWN_FAILURE_KEY = '系统未知错误';

export class JobFailedError extends Error implements FinalJobError {
  readonly isBusinessError = true;
  override readonly name = 'JobFailedError';
}

/** The app has stopped waiting for the job, which is still running on the backend. */
export class JobStillRunsError extends Error {
  override readonly name = 'JobStillRunsError';

  constructor() {
    super('请求超时');
  }
}

/** The content review has refused the request or the model's response. */
export class AuditRejectError extends Error implements FinalJobError {
  readonly isBusinessError = true;
  override readonly name = 'AuditRejectError';

  constructor(readonly rejectWarning?: string) {
    super(AUDIT_REJECTED_MESSAGE);
  }
}

export const isBusinessError = (value: unknown): value is FinalJobError =>
  value instanceof Error && (value as Partial<FinalJobError>).isBusinessError === true;

export const isAuditRejectError = (value: unknown): value is Error =>
  value instanceof Error && value.message === AUDIT_REJECTED_MESSAGE;

const isNonEmptyString = (value: unknown): value is string =>
  typeof value === 'string' && value !== '';

/**
 * Converts a failed request to an `Error`. Its message is the server's reason, if there is one. Its
 * cause is the original failure.
 */
export function toJobError(failure: unknown): Error {
  if (failure instanceof Error && !isApiFailure(failure)) return failure;
  const { status, message, error } = getServerError(failure);
  const defaultReason = status ? SERVER_ERROR_TEXT : (failure as Error | undefined)?.message;
  const reason = [message, error, failure, defaultReason].find(isNonEmptyString);
  return new Error(reason ?? UNKNOWN_FAILURE_KEY, { cause: failure });
}
