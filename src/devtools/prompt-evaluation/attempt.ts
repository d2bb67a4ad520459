import { logger } from '@/core/diagnostics';
import { toast } from '@/platform/toast';
import { getErrorText } from './getErrorText';

/** Tells the user of a failure, and the log. */
export function tellFailure(log: string, words: string, error: unknown): void {
  logger.error(log, error);
  toast.error(words + getErrorText(error));
}

/** Does what the user asked for, or tells them why it failed. */
export async function attempt(
  log: string,
  words: string,
  work: () => Promise<void> | void,
): Promise<void> {
  try {
    await work();
  } catch (error) {
    tellFailure(log, words, error);
  }
}
