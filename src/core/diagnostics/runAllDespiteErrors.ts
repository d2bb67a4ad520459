import { reportError, type ErrorContext } from './reportError';

/**
 * Runs all functions, even if some of them throw. Reports the errors, and returns whether all
 * functions have succeeded.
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
