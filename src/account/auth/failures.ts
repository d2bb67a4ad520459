import { getServerWords, isUnanswered, readFailure, SERVER_TROUBLE } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

/**
 * The API client's own error toast. What comes after it on the way in takes its place by the same
 * id. Dismissed while it does not show, the id would take the next error with it.
 */
export const API_TOAST = { id: 'api-err-toast' };

/** A failure whose message is written for the user. */
export class ReadableError extends Error {}

/** Without an answer there is no toast of the API client, which only passes on what was said. */
function describe(error: unknown): string | undefined {
  if (error instanceof ReadableError) return error.message;
  if (isUnanswered(error)) {
    const isTimeout = /timeout/i.test((error as Error).message);
    return isTimeout ? '服务器没有响应，请稍后再试' : '网络连接失败，请检查网络设置';
  }
  if (getServerWords(error)) return undefined;
  return readFailure(error).status ? SERVER_TROUBLE : '登录失败，请重试';
}

/** Says why something failed, unless the API client has said it already. */
export function tellFailure(error: unknown): void {
  const text = describe(error);
  if (text) toast.error(i18n.t(text), API_TOAST);
}

/** Whether the backend itself said no: the same question would get the same answer. */
export const isRefusal = (error: unknown): boolean => {
  const { status } = readFailure(error);
  return status >= 400 && status < 500;
};

const PHONE_TAKEN = 1005;

/** The number that was to be bound belongs to another account. */
export const isPhoneTaken = (error: unknown): boolean => readFailure(error).code === PHONE_TAKEN;
