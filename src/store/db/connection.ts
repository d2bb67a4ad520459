import { reloadAppAsync } from 'expo';
import { setDatabaseCloseAndReopenHandlers } from '@/core/updates/databaseCloseAndReopenHandlers';
import {
  DatabaseError,
  type DatabaseConnection,
  type SqlRow,
  type SqlRunResult,
  type SqlValue,
  type TransactionalDatabase,
} from '@/platform/database';
import { acquireChatDatabaseLock } from './chatDatabaseLock';
import { connectToIntactDatabase } from './databaseFile';
import { SharedConnection } from './SharedConnection';

/** Whether the app is about to restart. While this is true, the database cannot be opened. */
let isRestarting = false;
/**
 * Whether the chats read and write their messages in the database, and not in the key-value store
 * of earlier app versions.
 */
let isInitialized = false;

const sharedConnection = new SharedConnection(async () => {
  if (isRestarting) throw new DatabaseError('The app is restarting', 'closed');
  await acquireChatDatabaseLock();
  return connectToIntactDatabase();
});

/** Opens the message database, unless it is already open. */
export const getDatabase = (): Promise<TransactionalDatabase> => sharedConnection.get();

export const isDatabaseInitialized = (): boolean => isInitialized;

/** Call this when the database is open and its schema is up to date. */
export function markDatabaseInitialized(): void {
  if (!sharedConnection.isOpen()) throw new Error('SQLite database not opened');
  isInitialized = true;
}

/** Closes the database after its pending statements. The next access opens the database again. */
export function closeDatabase(): Promise<void> {
  isInitialized = false;
  return sharedConnection.close();
}

/** Replaces the database with an empty one, as described at `SharedConnection.replaceFile`. */
export const replaceDatabaseFile: SharedConnection['replaceFile'] = (deleteFile) => {
  isInitialized = false;
  return sharedConnection.replaceFile(deleteFile);
};

setDatabaseCloseAndReopenHandlers({
  close() {
    isRestarting = true;
    // Unlike `closeDatabase`, do not set `isInitialized` to false. Otherwise, the chats would show
    // outdated messages from the key-value store until the app restarts. New messages wait in the
    // offline queue.
    return sharedConnection.close();
  },
  reopen() {
    isRestarting = false;
  },
});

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
 * Runs `work` as one transaction, which blocks all other access, so do not wait for the network in
 * `work`. Use only the connection that `work` receives: `runSQL`, for example, would wait forever.
 */
export const withTransaction = async <Result>(
  work: (connection: DatabaseConnection) => Promise<Result>,
): Promise<Result> => (await getDatabase()).transaction(work);

// During development, a hot update would load this module again while the old version still has the
// file open. Restart the app instead.
(module as { hot?: { dispose(callback: () => void): void } }).hot?.dispose(() => {
  void reloadAppAsync('The message database has changed');
});
