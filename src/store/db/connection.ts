import { reloadAppAsync } from 'expo';
import { setDatabaseCloseAndReopenHandlers } from '@/core/updates/databaseCloseAndReopenHandlers';
import { DatabaseError, type TransactionalDatabase } from '@/platform/database';
import { acquireChatDatabaseLock } from './chatDatabaseLock';
import { connectToIntactDatabase } from './databaseFile';
import { SharedConnection } from './SharedConnection';

/** Whether the app is about to restart. While this is true, the database cannot be opened. */
let isRestarting = false;
/**
 * Whether the chats read and write their messages in the database. While this is false, they show
 * the messages of the key-value store that earlier app versions used.
 */
let isInitialized = false;

const sharedConnection = new SharedConnection(async () => {
  if (isRestarting) throw new DatabaseError('The app is restarting', 'closed');
  await acquireChatDatabaseLock();
  return connectToIntactDatabase();
});

/** Opens the message database, unless it is already open. */
export const getDatabase = (): Promise<TransactionalDatabase> => sharedConnection.get();

/** Whether the chats use the database. True even while the app restarts and the database is closed. */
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

// During development, a hot update would load this module again while the old version still has the
// file open. Restart the app instead.
(module as { hot?: { dispose(callback: () => void): void } }).hot?.dispose(() => {
  void reloadAppAsync('The message database has changed');
});
