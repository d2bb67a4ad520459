import { reloadAppAsync } from 'expo';
import { logger } from '@/core/diagnostics';
import { notifyStorageFull } from '@/core/state/storageFull';
import { setRestartHandlers } from '@/core/updates/restartHandlers';
import {
  DatabaseError,
  deleteDatabase,
  deleteLogFiles,
  isDiskFull,
  openDatabase,
  type Database,
  type DatabaseConnection,
  type SqlRow,
  type SqlRunResult,
  type SqlValue,
} from '@/platform/database';
import { isWeb } from '@/platform/device';
import { deleteDatabaseOwner } from './databaseOwner';
import { DEBUG_DB_LOGS } from './debugLogs';
import { enableWal } from './enableWal';
import { assertIntegrity } from './integrity';
import { acquireTabLock, takeOverTabLock } from './tabLock';

/*
 * The connection to the message database. All callers share it. It is opened on demand, and closed
 * when the session ends or the app restarts.
 */

const DATABASE_NAME = 'tascal_drizzle.db';

/** The shared connection, which may still be opening. Null while the database is closed. */
let sharedConnection: Promise<Database> | null = null;
/** Whether the schema is up to date, so that the chats can use the database. */
let isReady = false;
/**
 * Resolves when no connection is being closed and no database is being deleted. Wait for this
 * promise before opening, closing or deleting the database.
 */
let lastCleanup: Promise<unknown> = Promise.resolve();
/**
 * Resolves when the last operation on a separate connection has ended. Wait for this promise before
 * deleting the file.
 */
let separateWork: Promise<unknown> = Promise.resolve();
/**
 * Whether the app is about to restart. The database then stays closed, and new writes stay in the
 * offline queue.
 */
let isRestarting = false;

/** Returns the shared connection, and opens it if necessary. */
export function getDatabase(): Promise<Database> {
  if (isRestarting) {
    return Promise.reject(new DatabaseError('The app is restarting', 'closed'));
  }
  if (!sharedConnection) {
    const connection = openCheckedDatabase();
    sharedConnection = connection;
    // Remove a failed connection, so that the next call opens a new one.
    connection.catch(() => {
      if (sharedConnection === connection) sharedConnection = null;
    });
  }
  return sharedConnection;
}

async function openCheckedDatabase(): Promise<Database> {
  await lastCleanup;
  await acquireTabLock();
  // eslint-disable-next-line house/no-late-steps -- this opens a file, not a screen
  const database = await openDatabase(DATABASE_NAME, reportFullDisk).catch((error: unknown) => {
    logger.error('[DB] Failed to open database:', error);
    throw error;
  });
  try {
    await enableWal(database);
    await assertIntegrity(database, 'quick_check');
    if (DEBUG_DB_LOGS) logger.log('[DB] Database opened');
    return database;
  } catch (error) {
    await close(database);
    throw error;
  }
}

/** Warns the user if a statement failed because the disk is full. New messages may then be lost. */
function reportFullDisk(error: unknown): void {
  if (!(error instanceof DatabaseError)) return;
  if (error.failure === 'full') notifyStorageFull();
  if (error.failure === 'io') {
    void isDiskFull().then((isFull) => {
      if (isFull) notifyStorageFull();
    });
  }
}

/**
 * Runs a long operation on a connection of its own, so that it does not block other statements.
 * Browsers allow only one connection, so the operation uses the shared connection there.
 */
export function withSeparateConnection(work: (database: Database) => Promise<void>): Promise<void> {
  const running = getDatabase().then(async (shared) => {
    if (isWeb) return work(shared);
    const separate = await openDatabase(DATABASE_NAME);
    try {
      await separate.execute('PRAGMA busy_timeout = 5000;');
      await work(separate);
    } finally {
      await close(separate);
    }
  });
  separateWork = running.catch(() => undefined);
  return running;
}

const close = (database: Database): Promise<void> =>
  database.close().catch((error: unknown) => {
    logger.error('[DB] Error closing database:', error);
  });

/** Call this when the schema is up to date. From then on, the chats use the database. */
export function markDatabaseInitialized(): void {
  if (!sharedConnection) throw new Error('SQLite database not opened');
  isReady = true;
}

export const isDatabaseInitialized = (): boolean => isReady;

/** Closes the connection after its pending statements. The next access opens a new connection. */
export async function closeDatabase(): Promise<void> {
  const oldConnection = detachConnection();
  lastCleanup = lastCleanup.then(async () => {
    const database = await oldConnection;
    if (database) await close(database);
  });
  await lastCleanup;
}

setRestartHandlers({
  close() {
    const wasReady = isReady;
    const closing = closeDatabase();
    // `closeDatabase` has cleared this flag. Restore it until the app has restarted: otherwise, the
    // chats would use the outdated copies in the key-value store.
    isReady = wasReady;
    isRestarting = true;
    return closing;
  },
  reopen() {
    isRestarting = false;
  },
});

/** The result of saving data from the old database file before its deletion. */
export type RescueResult =
  | { kind: 'done' }
  /**
   * The disk has no space for the saved data until the old file is deleted. Call `retry` after
   * deleting the file.
   */
  | { kind: 'diskFull'; retry: () => Promise<void> };

/**
 * Saves data from the old database before its deletion. `oldDatabase` is null if the file is too
 * damaged to open.
 */
type RescueData = (oldDatabase: Database | null) => Promise<RescueResult>;

/**
 * Deletes the database file, and opens an empty database without tables. Resolves to true if the
 * database is empty afterwards. Keeps the old file if `rescueData` rejects.
 */
export async function recreateDatabase(rescueData?: RescueData): Promise<boolean> {
  const oldConnection = detachConnection();
  lastCleanup = lastCleanup
    .then(async () => {
      await takeOverTabLock();
      const connectedDatabase = await oldConnection;
      const oldDatabase = connectedDatabase ?? (rescueData ? await connectUnchecked() : null);
      const rescue = await rescueData?.(oldDatabase);
      if (oldDatabase) await close(oldDatabase);
      await separateWork;
      await deleteFiles();
      if (rescue?.kind === 'diskFull') await rescue.retry();
    })
    .catch((error: unknown) => {
      logger.error('[DB] Failed to replace the old database:', error);
    });
  const firstTable = await getFirst('SELECT 1 FROM sqlite_master LIMIT 1');
  const isEmpty = firstTable === null;
  if (isEmpty) await deleteDatabaseOwner();
  return isEmpty;
}

async function deleteFiles(): Promise<void> {
  await deleteDatabase(DATABASE_NAME).catch((error: unknown) => {
    logger.error('[DB] Failed to delete database:', error);
  });
  await deleteLogFiles(DATABASE_NAME).catch((error: unknown) => {
    logger.error('[DB] cleanup wal/shm/journal failed', error);
  });
}

/**
 * Opens a damaged file without an integrity check, to read the data that is left in it. Resolves to
 * null if that fails.
 */
async function connectUnchecked(): Promise<Database | null> {
  try {
    return await openDatabase(DATABASE_NAME);
  } catch (error) {
    if (error instanceof DatabaseError && error.failure === 'damaged') return null;
    throw error;
  }
}

/**
 * Detaches the shared connection, so that the next access opens a new one. Resolves to the detached
 * connection, or to null if the database was closed.
 */
async function detachConnection(): Promise<Database | null> {
  const connection = sharedConnection;
  sharedConnection = null;
  isReady = false;
  return connection?.catch(() => null) ?? null;
}

export const runSQL = async (
  text: string,
  params: readonly SqlValue[] = [],
): Promise<SqlRunResult> => (await getDatabase()).run(text, params);

export const getFirst = async <Row extends object = SqlRow>(
  text: string,
  params: readonly SqlValue[] = [],
): Promise<Row | null> => (await getDatabase()).first<Row>(text, params);

export const getAll = async <Row extends object = SqlRow>(
  text: string,
  params: readonly SqlValue[] = [],
): Promise<Row[]> => (await getDatabase()).all<Row>(text, params);

/**
 * Runs a callback as one transaction, which blocks all other access. In the callback, use only the
 * connection that it receives, because other connections would wait forever for the end of the
 * transaction. Do not wait for the network in the callback.
 */
export const withTransaction = async <Result>(
  work: (connection: DatabaseConnection) => Promise<Result>,
): Promise<Result> => (await getDatabase()).transaction(work);

// During development, a hot update would load this module again while the old version still has the
// file open. Restart the app instead.
(module as { hot?: { dispose(callback: () => void): void } }).hot?.dispose(() => {
  void reloadAppAsync('The message database has changed');
});
