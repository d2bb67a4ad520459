import { logger } from '@/core/diagnostics';
import type { Database } from '@/platform/database';

const INTERVAL = 10_000;

/**
 * SQLite writes to a log beside the file, and by itself moves that into the file only when it has
 * grown long. Whatever damages the log would take the messages of many days with it, so it is moved
 * now and then, until the returned function is called. Without news that costs nothing.
 */
export function keepLogShort(database: Database): () => void {
  const timer = setInterval(() => {
    database.execute('PRAGMA wal_checkpoint;').catch((error: unknown) => {
      logger.warning('[DB] The log stays beside the file:', error);
    });
  }, INTERVAL);
  return () => clearInterval(timer);
}
