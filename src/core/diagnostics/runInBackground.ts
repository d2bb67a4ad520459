import { AbortedError } from '../events/signals';
import { reportError, type ErrorContext } from './reportError';

/** For promises that are not awaited: reports their errors, except when the work was cancelled. */
export function runInBackground(work: Promise<unknown>, context: ErrorContext): void {
  work.catch((error: unknown) => {
    if (!(error instanceof AbortedError)) reportError(error, context);
  });
}
