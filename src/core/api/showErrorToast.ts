import { toast } from '@/platform/toast';
import { AbortedError } from '../events/signals';

/**
 * The options of all error toasts about requests. The shared id makes a newer toast replace the
 * older one. Never dismiss a toast by this id: if none is visible, the library would hide the next
 * toast with the id.
 */
export const API_ERROR_TOAST = { id: 'api-err-toast' };

const shownTextsByError = new WeakMap<object, string>();

/** Records the text from the server that a toast has shown about an error. */
export function recordShownErrorText(error: object, text: string): void {
  shownTextsByError.set(error, text);
}

/**
 * Returns the text from the server that a toast has shown about an error or its cause. Returns
 * undefined if there was no such toast.
 */
export function getShownErrorText(error: unknown): string | undefined {
  const { cause } = Object(error) as { cause?: unknown };
  const shownText = shownTextsByError.get(Object(error) as object);
  return shownText ?? (cause ? getShownErrorText(cause) : undefined);
}

/**
 * Shows an error toast with the given text, unless the work was cancelled or the API client has
 * already shown the server's text about this error. An open modal covers these toasts, so pass the
 * modal's toast container as `toastHost`. In that case, an error that the API client has already shown
 * is shown again, with the server's text.
 */
export function showErrorToast(
  error: unknown,
  text: string,
  toastHost?: { providerKey: string },
): void {
  if (error instanceof AbortedError) return;
  const shownText = getShownErrorText(error);
  if (!shownText || toastHost) toast.error(shownText ?? text, { ...API_ERROR_TOAST, ...toastHost });
}
