import { AxiosError } from 'axios';
import { toast } from '@/platform/toast';
import { i18n } from '../i18n';
import { forgetRequest, type ApiFailure } from './apiFailure';
import { getServerWords, isAnswer, keepAnswer, SERVER_TROUBLE } from './failures';
import { isTokenPath } from './paths';
import { API_TOAST, noteShown } from './tellOnce';
import type { ApiRequest } from './types';

const BOT_NOT_FOUND = { code: 1009, message: 'BotNotFound' };
const INSUFFICIENT_BALANCE = { code: 1200, message: 'InsufficientBalance' };

const typedError = (cause: { code: number; message: string; status?: number }) =>
  Object.assign(new Error(cause.message), { cause });

function markDeleted({ message, code, config, response }: ApiFailure): ApiFailure {
  const marked = { ...response!, success: false, hasDeletedOnServer: true };
  return new AxiosError(message, code, config, undefined, marked);
}

/** Shows what the server said; `rejection` is what the caller gets of it. */
function tellUser(failure: ApiFailure, rejection: object): void {
  const words = getServerWords(failure);
  if (!words) return;
  // The server's own words are shown as they are, also before the dictionaries have come.
  const text = i18n.t(words, { defaultValue: words });
  toast.error(text, API_TOAST);
  if (words !== SERVER_TROUBLE) noteShown(rejection, text);
}

/** A bare text cannot carry the answer that it came with, so it becomes the error's message. */
const toObject = (reason: unknown): object =>
  typeof reason === 'object' && reason
    ? reason
    : new Error(typeof reason === 'string' ? reason : '');

function toReason(failure: ApiFailure, url?: string): object {
  const status = failure.response?.status ?? 0;
  const body = failure.response?.data ?? {};
  if (isAnswer(failure, BOT_NOT_FOUND.code, BOT_NOT_FOUND.message)) {
    return typedError({ ...BOT_NOT_FOUND, status });
  }
  if (status === 402) {
    return keepAnswer(typedError(INSUFFICIENT_BALANCE), status, {
      ...body,
      ...INSUFFICIENT_BALANCE,
    });
  }
  if (!body.error || status === 401 || isTokenPath(url)) return failure;
  return keepAnswer(toObject(body.error), status, body);
}

/** What the caller of a failed request gets. The user reads about it here, once. */
export function toRejection(failure: ApiFailure): object {
  const { url, hideError, hideErrorStatuses, hideErrorOnDeleted } = (failure.config ??
    {}) as Partial<ApiRequest>;
  forgetRequest(failure);
  const status = failure.response?.status ?? 0;

  if (status === 410 && hideErrorOnDeleted) return markDeleted(failure);
  if (hideError && (status === 400 || status === 429)) return failure;
  if (hideErrorStatuses?.includes(status)) return failure;

  const rejection = toReason(failure, url);
  tellUser(failure, rejection);
  return rejection;
}
