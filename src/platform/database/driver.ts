import { deleteAsync, documentDirectory } from 'expo-file-system/legacy';
import { deleteDatabaseAsync, openDatabaseAsync } from 'expo-sqlite';
import { DatabaseError } from './DatabaseError';
import type { Driver, SqlValue } from './types';

const typed = <Result>(result: Promise<Result>): Promise<Result> =>
  result.catch((error: unknown) => {
    throw DatabaseError.from(error);
  });

/** Opens a file in the driver's own folder, "SQLite" among the app's documents. */
export async function openDriver(name: string): Promise<Driver> {
  // A cached connection would be closed for everyone who shares it.
  const database = await typed(openDatabaseAsync(name, { useNewConnection: true }));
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
