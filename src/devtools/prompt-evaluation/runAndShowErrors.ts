import { logger } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { getErrorText } from './getErrorText';

/** Logs an error and shows it to the user. `text` is shown before the message of the error. */
export function logAndShowError(logText: string, text: string, error: unknown): void {
  logger.error(logText, error);
  toast.error(text + getErrorText(error));
}

/** Runs a task. If the task fails, logs and shows the error. Never rejects. */
export async function runAndShowErrors(
  logText: string,
  text: string,
  task: () => Promise<void> | void,
): Promise<void> {
  try {
    await task();
  } catch (error) {
    logAndShowError(logText, text, error);
  }
}
