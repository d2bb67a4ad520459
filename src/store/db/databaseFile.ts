import { logger } from '@/core/diagnostics';
import { notifyStorageFull } from '@/core/state/storageFull';
import {
  DatabaseError,
  deleteDatabase,
  deleteDatabaseTransactionLogs,
  isDiskFull,
  openDatabase,
  type TransactionalDatabase,
} from '@/platform/database';
import { DEBUG_DB_LOGS } from './debugLogs';
import { enableWal } from './enableWal';
import { checkDatabaseIntegrity } from './integrity';

/* Opens, closes and deletes the file of the message database. `connection.ts` decides when. */

const DATABASE_NAME = 'tascal_drizzle.db';

/** Opens the message database. Rejects if its file is damaged. */
export async function connectToIntactDatabase(): Promise<TransactionalDatabase> {
  const database = await openDatabase(DATABASE_NAME, warnIfDiskIsFull).catch((error: unknown) => {
    logger.error('[DB] Failed to open database:', error);
    throw error;
  });
  try {
    await enableWal(database);
    await checkDatabaseIntegrity(database, 'quick_check');
    if (DEBUG_DB_LOGS) logger.log('[DB] Database opened');
    return database;
  } catch (error) {
    await closeConnection(database);
    throw error;
  }
}

/** Warns the user if a statement failed because of a full disk. New messages may then be lost. */
function warnIfDiskIsFull(error: unknown): void {
  if (!(error instanceof DatabaseError)) return;
  if (error.failure === 'full') notifyStorageFull();
  if (error.failure === 'io') {
    void isDiskFull().then((isFull) => {
      if (isFull) notifyStorageFull();
    });
  }
}

/**
 * Opens a damaged file without an integrity check, to read the data that is left in it. Resolves to
 * null if that fails.
 */
export async function connectWithoutIntegrityCheck(): Promise<TransactionalDatabase | null> {
  try {
    return await openDatabase(DATABASE_NAME);
  } catch (error) {
    if (error instanceof DatabaseError && error.failure === 'damaged') return null;
    throw error;
  }
}

/** Resolves when all work that `runOnSeparateDatabaseConnection` has started has ended. */
let separateConnectionWork: Promise<unknown> = Promise.resolve();

/**
 * Runs work on a second connection to the database, so that long work does not block other
 * statements. `deleteDatabaseFiles` waits for the end of the work.
 */
export function runOnSeparateDatabaseConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  const running = runOnNewConnection(work);
  separateConnectionWork = Promise.allSettled([separateConnectionWork, running]);
  return running;
}

/**
 * Opens a connection for `work`, and closes the connection afterwards. If another connection is
 * writing, the statements of `work` wait for up to five seconds.
 */
async function runOnNewConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  const database = await openDatabase(DATABASE_NAME, warnIfDiskIsFull);
  try {
    await database.execute('PRAGMA busy_timeout = 5000;');
    await work(database);
  } finally {
    await closeConnection(database);
  }
}

/** Closes a connection after its pending statements have finished. Never rejects. */
export const closeConnection = (database: TransactionalDatabase): Promise<void> =>
  database.close().catch((error: unknown) => {
    logger.error('[DB] Error closing database:', error);
  });

/**
 * Deletes the database and its transaction logs. SQLite would otherwise apply the old logs to the
 * next database. Errors are only logged, because `replaceDatabaseFile` checks afterwards whether
 * the database is empty.
 */
export async function deleteDatabaseFiles(): Promise<void> {
  // No other work can begin in the meantime: `withSeparateConnection` first calls `getDatabase`,
  // which waits for the end of the deletion.
  await separateConnectionWork;
  await deleteDatabase(DATABASE_NAME).catch((error: unknown) => {
    logger.error('[DB] Failed to delete database:', error);
  });
  await deleteDatabaseTransactionLogs(DATABASE_NAME).catch((error: unknown) => {
    logger.error('[DB] cleanup wal/shm/journal failed', error);
  });
}
