import { AxiosError } from 'axios';
import { toObjectOrEmpty } from '../app/json';
import { AbortedError } from '../events/signals';
import { isApiFailure, type ApiErrorBody, type ApiFailure } from './apiFailure';
import type { ApiRequestOptions } from './types';

/** Request options for background work, whose failures must not show a toast. */
export const WITHOUT_ERROR_TOASTS: ApiRequestOptions = {
  hideErrorStatuses: Array.from({ length: 200 }, (_, i) => 400 + i),
};

/** What the server returned for a failed request. */
export interface ServerErrorDetails extends ApiErrorBody {
  /** The HTTP status, or 0 when no response arrived. */
  status: number;
}

interface ErrorResponse {
  status: unknown;
  body: Record<string, unknown>;
}

const responsesByError = new WeakMap<object, ErrorResponse>();

/**
 * Remembers the server's complete response for an error, so that `getServerError` can return
 * details that the error itself lacks.
 */
export function attachResponseToError<T extends object>(
  error: T,
  status: number,
  body: unknown,
): T {
  responsesByError.set(error, { status, body: toObjectOrEmpty(body) });
  return error;
}

/**
 * Finds the response in a caught value, which can be an error, an error with a cause, or the
 * response body itself.
 */
function findErrorResponse(error: unknown): ErrorResponse {
  const fields = toObjectOrEmpty(error);
  const recorded = responsesByError.get(fields);
  if (recorded) return recorded;
  // Return here, before `fields.cause` is read: the cause of a failed request can be a connection
  // error, whose message is only for developers.
  if (fields.response || isApiFailure(error)) {
    const { status, data } = toObjectOrEmpty(fields.response);
    return { status, body: toObjectOrEmpty(data) };
  }
  if (fields.cause) return findErrorResponse(fields.cause);
  const body = error instanceof Error ? {} : fields;
  return { status: body.status, body };
}

const toNonEmptyText = (value: unknown) => (typeof value === 'string' && value ? value : undefined);
const toOptionalNumber = (value: unknown) => (typeof value === 'number' ? value : undefined);

/**
 * Returns the status, codes and texts of the server's response to a failed request. Accepts any
 * caught value.
 */
export function getServerError(failure: unknown): ServerErrorDetails {
  const { status, body } = findErrorResponse(failure);
  // For some errors, the backend nests the details in `error` or `data`, so merge these objects
  // with the body.
  const details = { ...toObjectOrEmpty(body.data), ...toObjectOrEmpty(body.error), ...body };
  return {
    status: toOptionalNumber(status) ?? 0,
    code: toOptionalNumber(details.code),
    message: toNonEmptyText(details.message),
    toast: toNonEmptyText(details.toast),
    error: details.error,
    extra: toObjectOrEmpty(details.extra),
  };
}

/**
 * Describes an error for the log. If the server has refused a request, returns only the status and
 * the code, because the server's texts may quote the user.
 */
export function describeErrorForLog(error: unknown): string {
  const { status, code } = getServerError(error);
  if (status > 0) return code === undefined ? `HTTP ${status}` : `HTTP ${status}, code ${code}`;
  return error instanceof Error ? error.message : 'Unknown error';
}

/**
 * Whether the server returned the given error. Some responses contain only its code, others only
 * its name.
 */
export function hasErrorCode(failure: unknown, code: number, name: string): boolean {
  return [getServerError(failure), toObjectOrEmpty(failure)].some(
    (error) => error.code === code || error.message === name,
  );
}

/**
 * Whether the server rejected the request itself, so that a retry is useless. Any other failure,
 * such as a timeout or an unavailable server, may be temporary.
 */
export const isRejectedByServer = (failure: unknown, statuses = [400, 413, 422]): boolean =>
  statuses.includes(getServerError(failure).status);

/** Returns the failed request that has caused an error, even if other errors wrap it. */
export function findFailedRequest(failure: unknown): ApiFailure | undefined {
  if (isApiFailure(failure)) return failure;
  const { cause } = toObjectOrEmpty(failure);
  return cause ? findFailedRequest(cause) : undefined;
}

/**
 * Whether no response arrived: the network is down, or the request timed out. Use this only to
 * choose a text for the user. The server may still have carried out the request.
 */
export function isNetworkError(failure: unknown): boolean {
  const request = findFailedRequest(failure);
  return !!request && !request.response && request.code !== AxiosError.ERR_CANCELED;
}

/**
 * Check this before repeating a payment. True for an `AbortedError`, because the request may have
 * been sent before the session ended.
 */
export function mayServerHaveProcessedRequest(failure: unknown): boolean {
  const { status } = getServerError(failure);
  if (status) return status < 400 || status >= 500;
  return !!findFailedRequest(failure) || failure instanceof AbortedError;
}

export const SERVER_ERROR_TEXT = '服务器出了点问题，请稍后再试';

/** Codes of errors for which the API client shows no toast, because the callers handle them. */
const ERROR_CODES_WITHOUT_TOAST = [1009, 1212];
const ERROR_NAMES_WITHOUT_TOAST = [
  'BotNotFound',
  'BotSettingVersionConflict',
  'BotChatForbidden',
  'BotChatNotFound',
];

/**
 * Returns the error message to show to the user, or the translation key of this message. Returns
 * undefined if there is nothing to show.
 */
export function getServerErrorText(failure: unknown): string | undefined {
  const { code = 0, message: name = '' } = getServerError(failure);
  if (ERROR_CODES_WITHOUT_TOAST.includes(code) || ERROR_NAMES_WITHOUT_TOAST.includes(name))
    return undefined;
  // Use only the top level of the body: nested texts are for developers.
  const { status, body } = findErrorResponse(failure);
  const toast = toNonEmptyText(body.toast);
  if (toast) return toast;
  const message = toNonEmptyText(body.message);
  const isServerError = (toOptionalNumber(status) ?? 0) >= 500;
  // Messages such as "Internal Server Error" mean nothing to users, so return a general text
  // instead.
  return message && isServerError ? SERVER_ERROR_TEXT : message;
}
