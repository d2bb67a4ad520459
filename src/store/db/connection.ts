import { reloadAppAsync } from 'expo';
import { logger } from '@/core/diagnostics';
import { setDatabaseCloseAndReopenHandlers } from '@/core/updates/databaseCloseAndReopenHandlers';
import {
  DatabaseError,
  type DatabaseConnection,
  type SqlRow,
  type SqlRunResult,
  type SqlValue,
  type TransactionalDatabase,
} from '@/platform/database';
import { isWeb } from '@/platform/device';
import { createTaskQueue } from '@/platform/queue';
import { acquireChatDatabaseLock } from './chatDatabaseLock';
import {
  closeConnection,
  connectToIntactDatabase,
  runOnSeparateDatabaseConnection,
} from './databaseFile';

/*
 * The connection to the message database, which all callers share:
 *
 * | step | `sharedConnection` | `isInitialized` |
 * |---|---|---|
 * | `getDatabase` opens the file on demand | open | false |
 * | `markDatabaseInitialized`, when the schema is up to date | open | true |
 * | `replaceDatabaseFile` opens a new, empty file | open | false |
 * | `closeDatabase`, until the next `getDatabase` | null | false |
 * | `closeDatabaseBeforeRestart`, until the app has restarted | null | unchanged |
 */

/** The connection that all callers of `getDatabase` share. Null while the database is closed. */
let sharedConnection: Promise<TransactionalDatabase> | null = null;
/**
 * Whether the chats read their messages from the database, and not from the old key-value store.
 */
let isInitialized = false;
/** Whether the app is about to restart. The database then cannot be opened. */
let isRestarting = false;
/** Runs tasks that close connections or delete the file, one after another. */
const enqueueDatabaseFileTask = createTaskQueue();

export const getDatabase = (): Promise<TransactionalDatabase> =>
  sharedConnection ?? setSharedConnection(connect());

function setSharedConnection(
  connection: Promise<TransactionalDatabase>,
): Promise<TransactionalDatabase> {
  sharedConnection = connection;
  // Remove a failed connection, so that the next call of `getDatabase` opens a new one.
  connection.catch(() => {
    if (sharedConnection === connection) sharedConnection = null;
  });
  return connection;
}

async function connect(): Promise<TransactionalDatabase> {
  if (isRestarting) throw new DatabaseError('The app is restarting', 'closed');
  // An earlier clean-up may still be closing connections or deleting the old file, so wait for it
  // to finish.
  await enqueueDatabaseFileTask(() => undefined);
  await acquireChatDatabaseLock();
  return connectToIntactDatabase();
}

/**
 * Runs a long operation on a connection of its own, so that it does not block other statements.
 * Browsers allow only one connection, so the operation uses the shared connection there.
 * `replaceDatabaseFile` waits for separate connections to close before it deletes the file.
 */
export async function withSeparateConnection(
  work: (database: TransactionalDatabase) => Promise<void>,
): Promise<void> {
  const shared = await getDatabase();
  if (isWeb) await work(shared);
  else await runOnSeparateDatabaseConnection(work);
}

/**
 * Call this when the schema is up to date. Until then, `shouldUseDatabase` returns false, so the
 * chats neither read nor write the database.
 */
export function markDatabaseInitialized(): void {
  if (!sharedConnection) throw new Error('SQLite database not opened');
  isInitialized = true;
}

export const isDatabaseInitialized = (): boolean => isInitialized;

/** Closes the connection after its pending statements. The next access opens a new connection. */
export function closeDatabase(): Promise<void> {
  isInitialized = false;
  return closeSharedConnection();
}

function closeSharedConnection(): Promise<void> {
  const oldConnection = detachSharedConnection();
  return enqueueDatabaseFileTask(async () => {
    const database = await oldConnection;
    if (database) await closeConnection(database);
  });
}

/**
 * Detaches the shared connection immediately, so that the next access opens a new one. Resolves to
 * the detached connection, or to null if the database was closed.
 */
function detachSharedConnection(): Promise<TransactionalDatabase | null> {
  const connection = sharedConnection;
  sharedConnection = null;
  return connection ? connection.catch(() => null) : Promise.resolve(null);
}

/**
 * Closes the database, and keeps it closed. New messages wait in the offline queue. `isInitialized`
 * stays unchanged, because the chats would otherwise show the outdated messages of the key-value
 * store.
 */
function closeDatabaseBeforeRestart(): Promise<void> {
  isRestarting = true;
  return closeSharedConnection();
}

setDatabaseCloseAndReopenHandlers({
  close: closeDatabaseBeforeRestart,
  reopen() {
    isRestarting = false;
  },
});

/**
 * Replaces the database file, and resolves to false if the old file could not be deleted.
 * `deleteFile` receives the open connection, or null if there is none, and must close the
 * connection before deleting the file.
 */
export function replaceDatabaseFile(
  deleteFile: (oldConnection: Promise<TransactionalDatabase | null>) => Promise<void>,
): Promise<boolean> {
  isInitialized = false;
  const oldConnection = detachSharedConnection();
  enqueueDatabaseFileTask(() => deleteFile(oldConnection)).catch((error: unknown) => {
    logger.error('[DB] Failed to replace the old database:', error);
  });
  // Open the new file. `connect` first waits until the old file is deleted.
  const newConnection = connect();
  const isEmpty = newConnection.then(isDatabaseEmpty);
  // Share the new connection only after `isDatabaseEmpty` has finished. Otherwise, other code could
  // create tables first, and the database would not be empty any more.
  const getNewConnection = () => newConnection;
  setSharedConnection(isEmpty.then(getNewConnection, getNewConnection));
  return isEmpty;
}

async function isDatabaseEmpty(database: TransactionalDatabase): Promise<boolean> {
  const firstTable = await database.first('SELECT 1 FROM sqlite_master LIMIT 1');
  return firstTable === null;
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
 * connection that it receives. Other functions, such as `runSQL`, would wait forever for the end of
 * the transaction, so lint reports them. Do not wait for the network in the callback.
 */
export const withTransaction = async <Result>(
  work: (connection: DatabaseConnection) => Promise<Result>,
): Promise<Result> => (await getDatabase()).transaction(work);

// During development, a hot update would load this module again while the old version still has the
// file open. Restart the app instead.
(module as { hot?: { dispose(callback: () => void): void } }).hot?.dispose(() => {
  void reloadAppAsync('The message database has changed');
});
