import { logger } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { getErrorText } from './getErrorText';

/** The texts before the message of an error, in the log and in the toast. */
interface ErrorTexts {
  log: string;
  toast: string;
}

/** Logs an error and shows it to the user. */
export function logAndShowError(texts: ErrorTexts, error: unknown): void {
  logger.error(texts.log, error);
  toast.error(texts.toast + getErrorText(error));
}

/** Runs a task. If the task fails, logs and shows the error. Never rejects. */
export async function runAndShowErrors(
  texts: ErrorTexts,
  task: () => Promise<void> | void,
): Promise<void> {
  try {
    await task();
  } catch (error) {
    logAndShowError(texts, error);
  }
}
