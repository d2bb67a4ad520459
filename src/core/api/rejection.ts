import { AxiosError } from 'axios';
import { toast } from '@/platform/toast';
import { i18n } from '../i18n';
import { forgetRequest, type ApiFailure } from './apiFailure';
import { getServerWords, isAnswer, keepAnswer } from './failures';
import { isTokenPath } from './paths';
import type { ApiRequest } from './types';

const BOT_NOT_FOUND = { code: 1009, message: 'BotNotFound' };
const INSUFFICIENT_BALANCE = { code: 1200, message: 'InsufficientBalance' };

/** Callers answer these themselves. */
const QUIET_MESSAGES = ['BotSettingVersionConflict', 'BotChatForbidden', 'BotChatNotFound'];
const QUIET_CODE = 1212;

const typedError = (cause: { code: number; message: string; status?: number }) =>
  Object.assign(new Error(cause.message), { cause });

function markDeleted({ message, code, config, response }: ApiFailure): ApiFailure {
  const marked = { ...response!, success: false, hasDeletedOnServer: true };
  return new AxiosError(message, code, config, undefined, marked);
}

function tellUser(failure: ApiFailure): void {
  const { message, code } = failure.response?.data ?? {};
  if (code === QUIET_CODE || (message && QUIET_MESSAGES.includes(message))) return;
  const words = getServerWords(failure);
  // The server's own words are shown as they are, also before the dictionaries have come.
  const text = words && i18n.t(words, { defaultValue: words });
  // One id for all: a new error takes the place of the one that still shows.
  if (text) toast.error(text, { id: 'api-err-toast' });
}

/** A bare text cannot carry the answer that it came with, so it becomes the error's message. */
const toObject = (reason: unknown): object =>
  typeof reason === 'object' && reason
    ? reason
    : new Error(typeof reason === 'string' ? reason : '');

/** What the caller of a failed request gets. The user reads about it here, once. */
export function toRejection(failure: ApiFailure): unknown {
  const { url, hideError, hideErrorStatuses, hideErrorOnDeleted } = (failure.config ??
    {}) as Partial<ApiRequest>;
  forgetRequest(failure);
  const status = failure.response?.status ?? 0;
  const body = failure.response?.data ?? {};

  if (status === 410 && hideErrorOnDeleted) return markDeleted(failure);
  if (hideError && (status === 400 || status === 429)) return failure;
  if (hideErrorStatuses?.includes(status)) return failure;

  if (isAnswer(failure, BOT_NOT_FOUND.code, BOT_NOT_FOUND.message)) {
    return typedError({ ...BOT_NOT_FOUND, status });
  }
  tellUser(failure);
  if (status === 402) {
    return keepAnswer(typedError(INSUFFICIENT_BALANCE), status, {
      ...body,
      ...INSUFFICIENT_BALANCE,
    });
  }
  if (!body.error || status === 401 || isTokenPath(url)) return failure;
  return keepAnswer(toObject(body.error), status, body);
}
