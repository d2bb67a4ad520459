import { logger } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { getErrorText } from './getErrorText';

/** Logs an error and shows it to the user. `text` comes before the error's own message. */
export function showFailure(logText: string, text: string, error: unknown): void {
  logger.error(logText, error);
  toast.error(text + getErrorText(error));
}

/** Runs a task and shows its error, if there is one. Never rejects. */
export async function runAndShowErrors(
  logText: string,
  text: string,
  task: () => Promise<void> | void,
): Promise<void> {
  try {
    await task();
  } catch (error) {
    showFailure(logText, text, error);
  }
}
