import { logger } from '@/core/diagnostics';
import type { Database } from '@/platform/database';

const CHECKPOINT_INTERVAL_MS = 10_000;

/**
 * Starts a timer that moves new data from SQLite's write-ahead log into the database file every 10
 * seconds. SQLite itself waits until the log is long, so a damaged log could cost the messages of
 * many days. Returns a function that stops the timer.
 */
export function startCheckpoints(database: Database): () => void {
  const timer = setInterval(() => {
    database.execute('PRAGMA wal_checkpoint;').catch((error: unknown) => {
      logger.warning('[DB] Failed to write the log to the database file:', error);
    });
  }, CHECKPOINT_INTERVAL_MS);
  return () => clearInterval(timer);
}
