import { toast } from '@/platform/toast';
import { AbortedError } from '../events/signals';

/**
 * Options of all error toasts about requests. With one id, a newer toast replaces the older one.
 * Never dismiss this id: while no such toast is visible, that would hide the next one.
 */
export const API_ERROR_TOAST = { id: 'api-err-toast' };

const shownTexts = new WeakMap<object, string>();

/** Records the server's text that the user has seen about an error. */
export function recordShownErrorText(error: object, text: string): void {
  shownTexts.set(error, text);
}

/** Returns the server's text that the user has seen about an error or its cause, if any. */
export function getShownErrorText(error: unknown): string | undefined {
  const { cause } = Object(error) as { cause?: unknown };
  const shownText = shownTexts.get(Object(error) as object);
  return shownText ?? (cause ? getShownErrorText(cause) : undefined);
}

/**
 * Shows an error toast with the given text, unless the API client has already shown the server's
 * text about this error. Pass the modal's toast container as `host` if a modal is open, because the
 * modal covers all other toasts; the toast then repeats the server's text. Does nothing if the work
 * was cancelled.
 */
export function showErrorToast(error: unknown, text: string, host?: { providerKey: string }): void {
  if (error instanceof AbortedError) return;
  const shownText = getShownErrorText(error);
  if (!shownText || host) toast.error(shownText ?? text, { ...API_ERROR_TOAST, ...host });
}
