import { deleteAsync, documentDirectory } from 'expo-file-system/legacy';
import { deleteDatabaseAsync, openDatabaseAsync } from 'expo-sqlite';
import { enableWriteAheadLogOnce } from '../storage/keyValueStoreFile';
import { DatabaseError } from './DatabaseError';
import type { ClosableDatabaseConnection, SqlValue } from './types';

const wrapRejectionInDatabaseError = <Result>(result: Promise<Result>): Promise<Result> =>
  result.catch((error: unknown) => {
    throw DatabaseError.from(error);
  });

/** Opens a database file in the folder "SQLite" of the app's documents folder. */
export async function openDatabaseFile(name: string): Promise<ClosableDatabaseConnection> {
  // Use a new connection. The library's cached connection is shared, so closing the cached
  // connection would affect other code.
  const database = await wrapRejectionInDatabaseError(
    openDatabaseAsync(name, { useNewConnection: true }),
  );
  // Also make the app's key-value store faster, which is another SQLite file. Do this only here,
  // when the first database opens, because an earlier call would delay the start of the app. This
  // call never throws.
  enableWriteAheadLogOnce();

  const toArray = (params: readonly SqlValue[] = []): SqlValue[] => [...params];
  return {
    execute: (script) => wrapRejectionInDatabaseError(database.execAsync(script)),
    run: (sql, params) => wrapRejectionInDatabaseError(database.runAsync(sql, toArray(params))),
    first: (sql, params) =>
      wrapRejectionInDatabaseError(database.getFirstAsync(sql, toArray(params))),
    all: (sql, params) => wrapRejectionInDatabaseError(database.getAllAsync(sql, toArray(params))),
    close: () => wrapRejectionInDatabaseError(database.closeAsync()),
  };
}

export const deleteDatabase = (name: string): Promise<void> =>
  wrapRejectionInDatabaseError(deleteDatabaseAsync(name));

/** Deletes the transaction logs that SQLite may have left after the deletion of the database file. */
export async function deleteDatabaseTransactionLogs(name: string): Promise<void> {
  for (const suffix of ['-wal', '-shm', '-journal']) {
    const log = `${documentDirectory ?? ''}SQLite/${name}${suffix}`;
    await wrapRejectionInDatabaseError(deleteAsync(log, { idempotent: true }));
  }
}
