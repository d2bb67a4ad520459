import { AbortedError } from '../events/signals';
import { reportError, type ErrorContext } from './reportError';

/** Takes a promise that nobody awaits, and reports its failure, unless the work was cancelled. */
export function runInBackground(work: Promise<unknown>, context: ErrorContext): void {
  work.catch((error: unknown) => {
    if (!(error instanceof AbortedError)) reportError(error, context);
  });
}
