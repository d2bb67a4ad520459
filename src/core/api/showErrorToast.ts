import { toast } from '@/platform/toast';
import { AbortedError } from '../events/signals';

/**
 * All error toasts about requests have this id, so that a new toast replaces the previous one. To
 * hide the toast, call `hideToast`, because `toast.dismiss` could remove a newer toast.
 */
export const API_ERROR_TOAST = { id: 'api-err-toast' };

const shownTextsByError = new WeakMap<object, string>();

/**
 * Records that the user has seen this text about the error, so that `showErrorToast` does not show
 * the error again.
 */
export function recordShownErrorText(error: object, text: string): void {
  shownTextsByError.set(error, text);
}

/**
 * Returns the server's text about this error or its cause, if a toast has already shown that text.
 * Otherwise, returns undefined.
 */
export function getAlreadyShownErrorText(error: unknown): string | undefined {
  const { cause } = Object(error) as { cause?: unknown };
  const shownText = shownTextsByError.get(Object(error) as object);
  return shownText ?? (cause ? getAlreadyShownErrorText(cause) : undefined);
}

/**
 * Shows an error toast, except for an AbortedError. An error that the API client has already shown
 * appears again only if `toastHost` is set.
 *
 * If a modal is open, pass its toast container as `toastHost`, because the modal covers all other
 * toasts.
 */
export function showErrorToast(
  error: unknown,
  text: string,
  toastHost?: { providerKey: string },
): void {
  if (error instanceof AbortedError) return;
  const shownText = getAlreadyShownErrorText(error);
  if (!shownText || toastHost) toast.error(shownText ?? text, { ...API_ERROR_TOAST, ...toastHost });
}
