import { AbortedError } from '../events/signals';
import { reportError, type ErrorContext } from './reportError';

/**
 * Use this for a promise that nothing awaits. Reports the error if the work fails, unless it was
 * cancelled.
 */
export function runInBackground(work: Promise<unknown>, context: ErrorContext): void {
  work.catch((error: unknown) => {
    if (!(error instanceof AbortedError)) reportError(error, context);
  });
}
