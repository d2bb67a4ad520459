import { deleteAsync, documentDirectory } from 'expo-file-system/legacy';
import { deleteDatabaseAsync, openDatabaseAsync, openDatabaseSync } from 'expo-sqlite';
import { DatabaseError } from './DatabaseError';
import type { DatabaseDriver, SqlValue } from './types';

/** Makes a promise reject with a `DatabaseError` instead of the library's own errors. */
const withDatabaseError = <Result>(result: Promise<Result>): Promise<Result> =>
  result.catch((error: unknown) => {
    throw DatabaseError.from(error);
  });

/** The file in which the library stores the key-value store. */
const KEY_VALUE_STORE_FILE = 'ExpoSQLiteStorage';
let hasEnabledWal = false;

/**
 * Enables write-ahead logging for the key-value store, which makes each change about four times as
 * fast. Called when the first database is open, to keep the start of the app short. The call is
 * synchronous, because it locks the file, and reading the key-value store would fail in the
 * meantime. The file remembers the setting.
 */
function enableWalOfKeyValueStore(): void {
  if (hasEnabledWal) return;
  hasEnabledWal = true;
  try {
    const store = openDatabaseSync(KEY_VALUE_STORE_FILE, { useNewConnection: true });
    store.execSync('PRAGMA journal_mode = WAL');
    store.closeSync();
  } catch {
    // Ignore a failure, because the app tries to enable write-ahead logging again at the next
    // start.
  }
}

/** Opens a file in the library's folder "SQLite" among the app's documents. */
export async function openDriver(name: string): Promise<DatabaseDriver> {
  // Use a new connection, because the library's cached connection is shared, and closing it would
  // affect all its users.
  const database = await withDatabaseError(openDatabaseAsync(name, { useNewConnection: true }));
  enableWalOfKeyValueStore();
  const toArray = (params: readonly SqlValue[] = []): SqlValue[] => [...params];
  return {
    execute: (script) => withDatabaseError(database.execAsync(script)),
    run: (sql, params) => withDatabaseError(database.runAsync(sql, toArray(params))),
    first: (sql, params) => withDatabaseError(database.getFirstAsync(sql, toArray(params))),
    all: (sql, params) => withDatabaseError(database.getAllAsync(sql, toArray(params))),
    close: () => withDatabaseError(database.closeAsync()),
  };
}

export const deleteDatabase = (name: string): Promise<void> =>
  withDatabaseError(deleteDatabaseAsync(name));

/** Deletes the log files that SQLite may have left after the deletion of the database file. */
export async function deleteLogFiles(name: string): Promise<void> {
  for (const suffix of ['-wal', '-shm', '-journal']) {
    await deleteAsync(`${documentDirectory ?? ''}SQLite/${name}${suffix}`, { idempotent: true });
  }
}
