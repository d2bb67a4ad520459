import { logger } from '@/core/diagnostics';
import type { Database } from '@/platform/database';

const INTERVAL_MS = 10_000;

/**
 * Moves new data from SQLite's write-ahead log into the database file every 10 seconds, until the
 * returned function is called. SQLite itself does that only when the log is long. A damaged log could
 * then cost the messages of many days. Without new data, a checkpoint costs nothing.
 */
export function startCheckpoints(database: Database): () => void {
  const timer = setInterval(() => {
    database.execute('PRAGMA wal_checkpoint;').catch((error: unknown) => {
      logger.warning('[DB] Failed to write the log to the database file:', error);
    });
  }, INTERVAL_MS);
  return () => clearInterval(timer);
}
