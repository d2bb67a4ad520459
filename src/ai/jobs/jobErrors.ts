import { readFailure, SERVER_TROUBLE } from '@/core/api';
import { OutlivedError } from '@/core/events';

/** A verdict of the backend on the job itself; asking again cannot change it. */
interface BusinessError extends Error {
  isBusinessError: true;
}

const AUDIT_REJECTED = 'audit rejected';
export const POLLING_TIMED_OUT = '请求超时';
export const UNKNOWN_FAILURE = '系统未知错误';

export class JobFailedError extends Error implements BusinessError {
  readonly isBusinessError = true;
  override readonly name = 'JobFailedError';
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
 * What a caller of an AI job gets to see of a failure: a message for the user and, as the cause,
 * the server's answer with its numeric code.
 */
export function toJobError(failure: unknown): Error {
  if (isAuditRejectError(failure) || failure instanceof OutlivedError) return failure;
  if (isText(failure)) return new Error(failure);
  const answer = readFailure(failure);
  const { status, code, message, toast, error } = answer;
  const own = (failure as { message?: unknown } | null | undefined)?.message;
  const text = status >= 500 ? (toast ?? SERVER_TROUBLE) : [message, error, own].find(isText);
  const isAnswered = status > 0 || code !== undefined || message !== undefined;
  return new Error(text ?? UNKNOWN_FAILURE, isAnswered ? { cause: answer } : undefined);
}
