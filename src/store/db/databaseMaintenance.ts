import { logger } from '@/core/diagnostics';
import type { DatabaseError, TransactionalDatabase } from '@/platform/database';
import { withSeparateConnection } from './connection';
import { checkDatabaseIntegrity, isDatabaseCorruptionError } from './integrity';
import { runWhenAppHidden } from './runWhenAppHidden';

const CHECKPOINT_INTERVAL_MS = 10_000;

interface MaintenanceOptions {
  /** Aborted when the session ends. After that, `onDamage` is no longer called. */
  signal: AbortSignal;
  onDamage: (error: DatabaseError) => void;
}

/**
 * Protects the open database from the loss of data: runs checkpoints regularly, and checks the
 * integrity when the app is in the background. Returns a function that stops the checkpoints and
 * the check.
 */
export function startDatabaseMaintenance(
  database: TransactionalDatabase,
  { signal, onDamage }: MaintenanceOptions,
): () => void {
  const cancelCheck = runWhenAppHidden(() => {
    void findDatabaseDamage().then((damage) => {
      if (damage && !signal.aborted) onDamage(damage);
    });
  });
  const stopWalCheckpointTimer = startWalCheckpointTimer(database);
  return () => {
    cancelCheck();
    stopWalCheckpointTimer();
  };
}

/**
 * Checks the whole file, which takes seconds for many messages. Resolves to the error if the file
 * is damaged. Never rejects.
 */
async function findDatabaseDamage(): Promise<DatabaseError | null> {
  try {
    await withSeparateConnection((database) => checkDatabaseIntegrity(database, 'integrity_check'));
    return null;
  } catch (error) {
    return isDatabaseCorruptionError(error) ? error : null;
  }
}

/**
 * Starts a timer that regularly moves new data from SQLite's write-ahead log into the database
 * file. By default, SQLite waits until the log is long. If the log were damaged, the messages of
 * many days would be lost. Returns a function that stops the timer.
 */
function startWalCheckpointTimer(database: TransactionalDatabase): () => void {
  const timer = setInterval(() => {
    database.execute('PRAGMA wal_checkpoint;').catch((error: unknown) => {
      logger.warning('[DB] Failed to write the log to the database file:', error);
    });
  }, CHECKPOINT_INTERVAL_MS);
  return () => clearInterval(timer);
}
