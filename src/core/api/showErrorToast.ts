import { toast } from '@/platform/toast';
import { AbortedError } from '../events/signals';

/**
 * The options of all error toasts about requests. The shared id makes a newer toast replace the
 * older one. Never dismiss a toast by this id: if none is visible, the library would hide the next
 * toast with the id.
 */
export const API_ERROR_TOAST = { id: 'api-err-toast' };

const shownErrorTexts = new WeakMap<object, string>();

/** Records the server's text that the user has seen about an error. */
export function recordShownErrorText(error: object, text: string): void {
  shownErrorTexts.set(error, text);
}

/**
 * Returns the server's text that the user has seen about an error or about its cause. Returns
 * undefined if the user has seen none.
 */
export function getShownErrorText(error: unknown): string | undefined {
  const { cause } = Object(error) as { cause?: unknown };
  const shownText = shownErrorTexts.get(Object(error) as object);
  return shownText ?? (cause ? getShownErrorText(cause) : undefined);
}

/**
 * Shows an error toast with the given text. Does nothing if the work was cancelled, or if the API
 * client has already shown the server's text about this error. If a modal is open, it covers these
 * toasts, so pass the modal's toast container as `host`. With `host`, the function always shows a
 * toast, with the server's text if there is one.
 */
export function showErrorToast(error: unknown, text: string, host?: { providerKey: string }): void {
  if (error instanceof AbortedError) return;
  const shownText = getShownErrorText(error);
  if (!shownText || host) toast.error(shownText ?? text, { ...API_ERROR_TOAST, ...host });
}
