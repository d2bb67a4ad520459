import { toast } from '@/platform/toast';
import { AbortedError } from '../events/signals';

/**
 * The API client's own error toast. Whatever else is said of the same failure takes its place by
 * the same id. Dismissed while it does not show, the id would take the next error with it.
 */
export const API_TOAST = { id: 'api-err-toast' };

const shownWords = new WeakMap<object, string>();

/** Notes what the user has read about a failure in the server's own words. */
export const noteShown = (failure: object, words: string) => void shownWords.set(failure, words);

/** The server's own words about a failure, if the API client has shown them. */
export function getShownWords(failure: unknown): string | undefined {
  const { cause } = Object(failure) as { cause?: unknown };
  return shownWords.get(Object(failure) as object) ?? (cause ? getShownWords(cause) : undefined);
}

/**
 * Says that something failed. What the server has said of it stays and is enough; otherwise the
 * user reads these words. A modal covers what shows on the screen, so its host says either.
 */
export function tellOnce(failure: unknown, words: string, host?: { providerKey: string }): void {
  if (failure instanceof AbortedError) return;
  const shown = getShownWords(failure);
  if (!shown || host) toast.error(shown ?? words, { ...API_TOAST, ...host });
}
