import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';

const TRIES = 3;
const FIRST_PAUSE = 100;

interface Labels {
  /** What is stored, such as "message 1". */
  subject: string;
  /** The start of the line that tells of a failed try. */
  failed: string;
}

/** Writes new messages with patience: what the user wrote must not be lost to a passing failure. */
export async function withRetries<Result>(
  { subject, failed }: Labels,
  write: () => Promise<Result>,
): Promise<Result> {
  const signal = getSessionSignal();
  for (let attempt = 1; ; attempt += 1) {
    try {
      const result = await write();
      if (attempt > 1) {
        logger.log(
          `[MessageRepository] Successfully inserted ${subject} after ${attempt - 1} retries`,
        );
      }
      return result;
    } catch (error) {
      if (attempt === TRIES) {
        logger.error(
          `[MessageRepository] Failed to insert ${subject} after ${TRIES} attempts:`,
          error,
        );
        throw error;
      }
      logger.log(`[MessageRepository] ${failed}, retrying (${attempt}/${TRIES}):`, error);
      await new Promise((resolve) => setTimeout(resolve, FIRST_PAUSE * 2 ** (attempt - 1)));
      // The next try would put the message into another user's database.
      if (signal.aborted) throw error;
    }
  }
}
