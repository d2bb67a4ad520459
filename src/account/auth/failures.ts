import { isApiFailure } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';

/**
 * The API client's own error toast. What comes after it on the way in takes its place by the same
 * id. Dismissed while it does not show, the id would take the next error with it.
 */
export const API_TOAST = { id: 'api-err-toast' };

/** A failure whose message is written for the user. */
export class ReadableError extends Error {}

function describe(error: unknown): string | undefined {
  if (error instanceof ReadableError) return error.message;
  if (!isApiFailure(error)) return error instanceof Error ? '登录失败，请重试' : undefined;
  if (!error.response) {
    const isTimeout = error.code === 'ECONNABORTED' || error.code === 'ETIMEDOUT';
    return isTimeout ? '服务器没有响应，请稍后再试' : '网络连接失败，请检查网络设置';
  }
  const { toast: text, message } = error.response.data ?? {};
  return text || message ? undefined : '服务器出了点问题，请稍后再试';
}

/** Says why something failed, unless the API client has said it already. */
export function tellFailure(error: unknown): void {
  const text = describe(error);
  if (text) toast.error(i18n.t(text), API_TOAST);
}

/** Whether the backend itself said no: the same question would get the same answer. */
export const isRefusal = (error: unknown): boolean =>
  isApiFailure(error) ? !!error.response && error.response.status < 500 : !(error instanceof Error);
