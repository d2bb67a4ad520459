import { isApiFailure, readFailure, SERVER_TROUBLE } from '@/core/api';

/** A verdict of the backend on the job itself; asking again cannot change it. */
interface BusinessError extends Error {
  isBusinessError: true;
}

const AUDIT_REJECTED = 'audit rejected';
export const UNKNOWN_FAILURE = '系统未知错误';

export class JobFailedError extends Error implements BusinessError {
  readonly isBusinessError = true;
  override readonly name = 'JobFailedError';
}

/** Nobody has waited long enough for the job, which goes on. */
export class JobStillRunsError extends Error {
  override readonly name = 'JobStillRunsError';

  constructor() {
    super('请求超时');
  }
}

/** The content audit refused the request or the answer. */
export class AuditRejectError extends Error implements BusinessError {
  readonly isBusinessError = true;
  override readonly name = 'AuditRejectError';

  constructor(readonly rejectWarning?: string) {
    super(AUDIT_REJECTED);
  }
}

export const isBusinessError = (value: unknown): value is BusinessError =>
  value instanceof Error && (value as Partial<BusinessError>).isBusinessError === true;

export const isAuditRejectError = (value: unknown): value is Error =>
  value instanceof Error && value.message === AUDIT_REJECTED;

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';

/**
 * What a caller of an AI job gets to see of a failure. What the server refused has the server's
 * reason as its message, and the failure itself as its cause.
 */
export function toJobError(failure: unknown): Error {
  if (failure instanceof Error && !isApiFailure(failure)) return failure;
  const { status, message, error } = readFailure(failure);
  const otherwise = status ? SERVER_TROUBLE : (failure as Error | undefined)?.message;
  const reason = [message, error, failure, otherwise].find(isText);
  return new Error(reason ?? UNKNOWN_FAILURE, { cause: failure });
}
