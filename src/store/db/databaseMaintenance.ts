import { logger } from '@/core/diagnostics';
import type { DatabaseError, TransactionalDatabase } from '@/platform/database';
import { checkDatabaseIntegrity, isDatabaseCorruptionError } from './integrity';
import { runWhenAppHidden } from './runWhenAppHidden';
import { withSeparateConnection } from './separateConnection';

const CHECKPOINT_INTERVAL_MS = 10_000;

/**
 * Regularly runs SQLite checkpoints. Also checks the database file for damage once, when the app is
 * in the background. Returns a function that stops both.
 */
export function startDatabaseMaintenance(
  database: TransactionalDatabase,
  onDamage: (error: DatabaseError) => void,
): () => void {
  let isStopped = false;
  const cancelCheck = runWhenAppHidden(() => {
    void findDatabaseDamage().then((damage) => {
      // Ignore the result if the maintenance was stopped during the check, because the damaged file
      // may already have been replaced.
      if (damage && !isStopped) onDamage(damage);
    });
  });
  const stopWalCheckpointTimer = startWalCheckpointTimer(database);
  return () => {
    isStopped = true;
    cancelCheck();
    stopWalCheckpointTimer();
  };
}

/**
 * Checks the whole current database file, which can take several seconds if there are many
 * messages. Resolves to the error if the file is damaged. Never rejects.
 */
async function findDatabaseDamage(): Promise<DatabaseError | null> {
  try {
    await withSeparateConnection((database) => checkDatabaseIntegrity(database, 'integrity_check'));
    return null;
  } catch (error) {
    if (isDatabaseCorruptionError(error)) return error;
    logger.warning('[DB] The integrity check could not be completed:', error);
    return null;
  }
}

/**
 * Regularly moves new data from SQLite's write-ahead log into the database file. SQLite itself
 * waits until the log is long, and damage to the log could then lose the messages of many days.
 */
function startWalCheckpointTimer(database: TransactionalDatabase): () => void {
  const timer = setInterval(() => {
    database.execute('PRAGMA wal_checkpoint;').catch((error: unknown) => {
      logger.warning('[DB] Failed to write the log to the database file:', error);
    });
  }, CHECKPOINT_INTERVAL_MS);
  return () => clearInterval(timer);
}
