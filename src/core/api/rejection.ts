import { AxiosError } from 'axios';
import { toast } from '@/platform/toast';
import { i18n } from '../i18n';
import { forgetRequest, type ApiErrorBody, type ApiFailure } from './apiFailure';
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

function showError({ toast: text, message, code }: ApiErrorBody): void {
  if (code === QUIET_CODE || (message && QUIET_MESSAGES.includes(message))) return;
  const key = text || message;
  // One id for all: a new error takes the place of the one that still shows.
  if (key) toast.error(i18n.t(key), { id: 'api-err-toast' });
}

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

  if (body.code === BOT_NOT_FOUND.code || body.message === BOT_NOT_FOUND.message) {
    return typedError({ ...BOT_NOT_FOUND, status });
  }
  showError(body);
  if (status === 402) return typedError(INSUFFICIENT_BALANCE);
  if (!body.error || status === 401 || isTokenPath(url)) return failure;
  return body.error;
}
