import { reloadAppAsync } from 'expo';
import { logger } from '@/core/diagnostics';
import { setRestartHandlers } from '@/core/updates/restartHandlers';
import {
  DatabaseError,
  type Database,
  type DatabaseConnection,
  type SqlRow,
  type SqlRunResult,
  type SqlValue,
} from '@/platform/database';
import { isWeb } from '@/platform/device';
import { createQueue } from '@/platform/queue';
import {
  closeConnection,
  connectWithoutCheck,
  deleteDatabaseFiles,
  openCheckedFile,
  runOnSecondConnection,
} from './databaseFile';
import { deleteDatabaseOwner } from './databaseOwner';
import { acquireChatsLock, takeOverChatsLock } from './chatsLock';

/*
 * The connection to the message database. All callers share it. It is opened on demand, and closed
 * when the session ends or the app restarts.
 */

/** The shared connection, which may still be opening. Null while the database is closed. */
let sharedConnection: Promise<Database> | null = null;
/**
 * Whether the chats may use the database, because its schema is up to date. This stays true while
 * the app restarts: otherwise, the chats would use the outdated copies in the key-value store.
 */
let isReady = false;
/**
 * Whether the app is about to restart. If true, the database stays closed, and new writes stay in
 * the offline queue.
 */
let isRestarting = false;
/** Runs tasks that close connections or delete the file, one after another. */
const enqueueCleanUp = createQueue();
/** Resolves when no work is running on a second connection. */
let secondConnectionWork: Promise<unknown> = Promise.resolve();

/** Returns the shared connection, and opens it if necessary. */
export function getDatabase(): Promise<Database> {
  if (isRestarting) {
    return Promise.reject(new DatabaseError('The app is restarting', 'closed'));
  }
  if (!sharedConnection) {
    const connection = connect();
    sharedConnection = connection;
    // Remove a failed connection, so that the next call opens a new one.
    connection.catch(() => {
      if (sharedConnection === connection) sharedConnection = null;
    });
  }
  return sharedConnection;
}

async function connect(): Promise<Database> {
  // Wait until earlier connections are closed and the old file is deleted.
  await enqueueCleanUp(() => undefined);
  await acquireChatsLock();
  // eslint-disable-next-line house/no-late-steps -- this opens a file, not a screen
  return openCheckedFile();
}

/**
 * Runs a long operation on a connection of its own, so that it does not block other statements.
 * Browsers allow only one connection, so the operation uses the shared connection there.
 */
export async function withSeparateConnection(
  work: (database: Database) => Promise<void>,
): Promise<void> {
  const shared = await getDatabase();
  if (isWeb) {
    await work(shared);
    return;
  }
  const running = runOnSecondConnection(work);
  secondConnectionWork = Promise.allSettled([secondConnectionWork, running]);
  await running;
}

/** Call this when the schema is up to date. From then on, the chats use the database. */
export function markDatabaseInitialized(): void {
  if (!sharedConnection) throw new Error('SQLite database not opened');
  isReady = true;
}

export const isDatabaseInitialized = (): boolean => isReady;

/** Closes the connection after its pending statements. The next access opens a new connection. */
export function closeDatabase(): Promise<void> {
  isReady = false;
  return closeSharedConnection();
}

function closeSharedConnection(): Promise<void> {
  const oldConnection = detachConnection();
  return enqueueCleanUp(async () => {
    const database = await oldConnection;
    if (database) await closeConnection(database);
  });
}

/**
 * Detaches the shared connection immediately, so that the next access opens a new one. Resolves to
 * the detached connection, or to null if the database was closed.
 */
function detachConnection(): Promise<Database | null> {
  const connection = sharedConnection;
  sharedConnection = null;
  return connection ? connection.catch(() => null) : Promise.resolve(null);
}

setRestartHandlers({
  close() {
    isRestarting = true;
    return closeSharedConnection();
  },
  reopen() {
    isRestarting = false;
  },
});

/** The result of saving data from the old database file before its deletion. */
export type RescueResult =
  | { kind: 'done' }
  /**
   * The data could not be saved, usually because the disk has no space until the old file is
   * deleted. Call `retry` after deleting the file. `retry` never rejects: if it fails, the data is
   * lost, and the user sees an error.
   */
  | { kind: 'retryAfterDeletion'; retry: () => Promise<void> };

/**
 * Saves data from the old database before its deletion. `oldDatabase` is null if the file is too
 * damaged to open.
 */
type DataRescuer = (oldDatabase: Database | null) => Promise<RescueResult>;

/**
 * Deletes the database file, and opens an empty database without tables. Resolves to true if the
 * database is empty afterwards. Keeps the old file if `rescueData` rejects.
 */
export async function recreateDatabase(rescueData?: DataRescuer): Promise<boolean> {
  isReady = false;
  const oldConnection = detachConnection();
  enqueueCleanUp(() => rescueDataAndDeleteFile(oldConnection, rescueData)).catch(
    (error: unknown) => {
      logger.error('[DB] Failed to replace the old database:', error);
    },
  );
  // `isDatabaseEmpty` opens a new connection, which waits until the old file is deleted. If the
  // deletion has failed, the old tables still exist, so the database is not empty.
  const isDeleted = await isDatabaseEmpty();
  if (isDeleted) await deleteDatabaseOwner();
  return isDeleted;
}

async function isDatabaseEmpty(): Promise<boolean> {
  const firstTable = await getFirst('SELECT 1 FROM sqlite_master LIMIT 1');
  return firstTable === null;
}

/** Saves the data of the old file, closes all connections to the file, and deletes it. */
async function rescueDataAndDeleteFile(
  oldConnection: Promise<Database | null>,
  rescueData: DataRescuer | undefined,
): Promise<void> {
  await takeOverChatsLock();
  const connectedDatabase = await oldConnection;
  const oldDatabase = connectedDatabase ?? (rescueData ? await connectWithoutCheck() : null);
  const rescue = await rescueData?.(oldDatabase);
  if (oldDatabase) await closeConnection(oldDatabase);
  await secondConnectionWork;
  await deleteDatabaseFiles();
  if (rescue?.kind === 'retryAfterDeletion') await rescue.retry();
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
