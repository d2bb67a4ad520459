import { deleteAsync, documentDirectory } from 'expo-file-system/legacy';
import { deleteDatabaseAsync, openDatabaseAsync, openDatabaseSync } from 'expo-sqlite';
import { DatabaseError } from './DatabaseError';
import type { Driver, SqlValue } from './types';

const typed = <Result>(result: Promise<Result>): Promise<Result> =>
  result.catch((error: unknown) => {
    throw DatabaseError.from(error);
  });

/** The file and the connection of the key-value store, which are the library's own. */
const KEY_VALUE_STORE = 'ExpoSQLiteStorage';
let isQuickened = false;

/**
 * Without a log beside its file each change of the key-value store waits for the disk four times,
 * with it once. The file remembers that. Nothing else runs meanwhile: the file is locked, and whoever
 * read the store then would fail at once.
 */
function quickenKeyValueStore(): void {
  if (isQuickened) return;
  isQuickened = true;
  try {
    const store = openDatabaseSync(KEY_VALUE_STORE, { useNewConnection: true });
    store.execSync('PRAGMA journal_mode = WAL');
    store.closeSync();
  } catch {
    // The next start tries again.
  }
}

/** Opens a file in the driver's own folder, "SQLite" among the app's documents. */
export async function openDriver(name: string): Promise<Driver> {
  // A cached connection would be closed for everyone who shares it.
  const database = await typed(openDatabaseAsync(name, { useNewConnection: true }));
  quickenKeyValueStore();
  const bound = (params: readonly SqlValue[] = []): SqlValue[] => params as SqlValue[];
  return {
    execute: (script) => typed(database.execAsync(script)),
    run: (sql, params) => typed(database.runAsync(sql, bound(params))),
    first: (sql, params) => typed(database.getFirstAsync(sql, bound(params))),
    all: (sql, params) => typed(database.getAllAsync(sql, bound(params))),
    close: () => typed(database.closeAsync()),
  };
}

export const deleteDatabase = (name: string): Promise<void> => typed(deleteDatabaseAsync(name));

/** Removes what SQLite may have left beside a database file that is gone. */
export async function deleteCompanions(name: string): Promise<void> {
  for (const suffix of ['-wal', '-shm', '-journal']) {
    await deleteAsync(`${documentDirectory ?? ''}SQLite/${name}${suffix}`, { idempotent: true });
  }
}
