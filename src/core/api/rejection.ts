import { AxiosError } from 'axios';
import { toast } from '@/platform/toast';
import { setLogTextOfError } from '../diagnostics/logTextsOfErrors';
import { i18n } from '../i18n';
import { removeRequestData, type ApiFailure } from './apiFailure';
import {
  attachResponseToError,
  describeErrorForLog,
  getServerErrorText,
  hasErrorCode,
  SERVER_ERROR_TEXT,
} from './failures';
import { isTokenRefreshPath } from './paths';
import { API_ERROR_TOAST, recordShownErrorText } from './showErrorToast';
import type { ApiRequest } from './types';

const BOT_NOT_FOUND_ERROR = { code: 1009, message: 'BotNotFound' };
const INSUFFICIENT_BALANCE_ERROR = { code: 1200, message: 'InsufficientBalance' };

const createErrorWithCause = (cause: { code: number; message: string; status?: number }) =>
  Object.assign(new Error(cause.message), { cause });

function createRecordDeletedError({ message, code, config, response }: ApiFailure): ApiFailure {
  const markedResponse = { ...response!, success: false, hasDeletedOnServer: true };
  return new AxiosError(message, code, config, undefined, markedResponse);
}

/**
 * Shows the server's error text in a toast. Unless the text is generic, also marks `errorToThrow`
 * as already shown, so that the caller does not show another toast about this error.
 */
function showServerErrorToast(failure: ApiFailure, errorToThrow: object): void {
  const textOrKey = getServerErrorText(failure);
  if (!textOrKey) return;
  // If the text is a translation key, translate it. A text from the server has no translation, so
  // show the text itself.
  const text = i18n.t(textOrKey, { defaultValue: textOrKey });
  toast.error(text, API_ERROR_TOAST);
  // Record the text, so that the caller does not show a second error. Do not record the generic
  // `SERVER_ERROR_TEXT`, because the caller may have a more specific text.
  if (textOrKey !== SERVER_ERROR_TEXT) recordShownErrorText(errorToThrow, text);
}

/** Converts all values except objects to errors, because `attachResponseToError` needs objects. */
const toErrorObject = (reason: unknown): object =>
  typeof reason === 'object' && reason
    ? reason
    : new Error(typeof reason === 'string' ? reason : '');

function getErrorToThrow(failure: ApiFailure, url?: string): object {
  const status = failure.response?.status ?? 0;
  const body = failure.response?.data ?? {};
  if (hasErrorCode(failure, BOT_NOT_FOUND_ERROR.code, BOT_NOT_FOUND_ERROR.message)) {
    return createErrorWithCause({ ...BOT_NOT_FOUND_ERROR, status });
  }
  if (status === 402) {
    const error = createErrorWithCause(INSUFFICIENT_BALANCE_ERROR);
    return attachResponseToError(error, status, { ...body, ...INSUFFICIENT_BALANCE_ERROR });
  }
  if (!body.error || status === 401 || isTokenRefreshPath(url)) return failure;
  const error = attachResponseToError(toErrorObject(body.error), status, body);
  // In logs, show only the status and the error code, because the server's text may quote the user.
  setLogTextOfError(error, describeErrorForLog(error));
  return error;
}

export function showApiErrorAndGetErrorToThrow(failure: ApiFailure): object {
  const { url, hideError, hideErrorStatuses, hideErrorOnDeleted } = (failure.config ??
    {}) as Partial<ApiRequest>;
  removeRequestData(failure);
  const status = failure.response?.status ?? 0;

  if (status === 410 && hideErrorOnDeleted) return createRecordDeletedError(failure);
  if (hideError && (status === 400 || status === 429)) return failure;
  if (hideErrorStatuses?.includes(status)) return failure;

  const errorToThrow = getErrorToThrow(failure, url);
  showServerErrorToast(failure, errorToThrow);
  return errorToThrow;
}
