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

/** Opens a connection. Does not notice most kinds of damage to the file. */
export const connectToDatabase = (): Promise<TransactionalDatabase> =>
  openDatabase(DATABASE_NAME, warnIfDiskIsFull);

/** Opens a connection and checks the file. Rejects if the file cannot be opened or repaired. */
export async function connectToIntactDatabase(): Promise<TransactionalDatabase> {
  const database = await connectToDatabase().catch((error: unknown) => {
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
 * Opens a connection to a damaged file, to read the data that is left in it. Resolves to null if
 * the file is too damaged for that. Rejects on other failures, for example if the file is busy.
 */
export async function connectToDamagedDatabase(): Promise<TransactionalDatabase | null> {
  try {
    return await openDatabase(DATABASE_NAME);
  } catch (error) {
    if (error instanceof DatabaseError && error.failure === 'damaged') return null;
    throw error;
  }
}

/** Closes a connection after its pending statements have finished. Never rejects. */
export const closeConnection = (database: TransactionalDatabase): Promise<void> =>
  database.close().catch((error: unknown) => {
    logger.error('[DB] Error closing database:', error);
  });

export async function deleteDatabaseFiles(): Promise<void> {
  await deleteDatabase(DATABASE_NAME);
  // SQLite would apply old transaction logs to the next database, so delete the logs, too. Delete
  // the database first: if that fails, its newest messages may exist only in the logs.
  await deleteDatabaseTransactionLogs(DATABASE_NAME);
}
