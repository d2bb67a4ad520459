import { AbortedError } from '../events/signals';
import { reportError, type ErrorContext } from './reportError';

/**
 * Reports the error if `promise` rejects, unless the work was cancelled. Use this function for
 * promises that nothing awaits.
 */
export function runInBackground(promise: Promise<unknown>, context: ErrorContext): void {
  promise.catch((error: unknown) => {
    if (!(error instanceof AbortedError)) reportError(error, context);
  });
}
