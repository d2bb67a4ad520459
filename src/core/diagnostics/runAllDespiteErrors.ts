import { reportError, type ErrorContext } from './reportError';

/**
 * Runs functions one after another. If one of them throws, reports the error and continues with the
 * next function. Use this for steps that must all run, such as those of a clean-up. Returns whether
 * all functions have succeeded.
 */
export function runAllDespiteErrors(
  steps: readonly (() => void)[],
  context: ErrorContext,
): boolean {
  let isSuccessful = true;
  for (const step of steps) {
    try {
      step();
    } catch (error) {
      isSuccessful = false;
      reportError(error, context);
    }
  }
  return isSuccessful;
}
