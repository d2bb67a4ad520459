import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events/signals';

const MAX_ATTEMPTS = 3;
const FIRST_RETRY_DELAY_MS = 100;

/**
 * Retries failed writes, and rejects with the last error. `write` must change nothing if it fails,
 * so use a transaction for several statements. `subject` describes the data in the log.
 */
export async function writeWithRetries<Result>(
  subject: string,
  write: () => Promise<Result>,
): Promise<Result> {
  const signal = getSessionSignal();
  for (let attempt = 1; ; attempt += 1) {
    try {
      const result = await write();
      if (attempt > 1) logger.log(`[MessageRepository] Wrote ${subject} in attempt ${attempt}`);
      return result;
    } catch (error) {
      if (attempt === MAX_ATTEMPTS) {
        logger.error(
          `[MessageRepository] Failed to write ${subject} after ${MAX_ATTEMPTS} attempts:`,
          error,
        );
        throw error;
      }
      logger.log(
        `[MessageRepository] Failed to write ${subject}, retrying (${attempt}/${MAX_ATTEMPTS}):`,
        error,
      );
      await new Promise((resolve) =>
        setTimeout(resolve, FIRST_RETRY_DELAY_MS * 2 ** (attempt - 1)),
      );
      // If the user has signed out, do not retry, because the retry would write into the next
      // user's database.
      if (signal.aborted) throw error;
    }
  }
}
