import { rmSync } from 'node:fs';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { DatabaseError } from './DatabaseError';
import { createQueuedDatabase } from './createQueuedDatabase';
import type { ClosableDatabaseConnection, SqlValue, TransactionalDatabase } from './types';

export { DatabaseError, type DatabaseFailure } from './DatabaseError';
export { isDiskFull } from './isDiskFull';
export type {
  DatabaseConnection,
  TransactionalDatabase,
  SqlRunResult,
  SqlRow,
  SqlValue,
} from './types';

interface TestDatabaseSettings {
  /** The folder for the database files. If null, databases are kept in memory. */
  folder: string | null;
  /** Called before each statement. If it throws, the statement fails with that error. */
  beforeStatement: ((sql: string, params: readonly SqlValue[]) => void) | null;
}

/** Settings for tests that inspect the database or make it fail. */
export const testDatabaseSettings: TestDatabaseSettings = { folder: null, beforeStatement: null };

const inMemoryDatabases = new Map<string, BetterSqlite.Database>();

const open = (name: string): BetterSqlite.Database => {
  if (testDatabaseSettings.folder) {
    const database = new BetterSqlite(join(testDatabaseSettings.folder, name), { timeout: 0 });
    // Allow the pragma `writable_schema`, as phones and browsers do. The app needs it to read
    // damaged files.
    return database.unsafeMode();
  }
  const database = inMemoryDatabases.get(name) ?? new BetterSqlite(':memory:');
  inMemoryDatabases.set(name, database);
  return database;
};

/** Opens a real SQLite database. As in the app, statements and transactions run one at a time. */
export const openDatabase = async (
  name: string,
  onFailure?: (error: unknown) => void,
): Promise<TransactionalDatabase> =>
  createQueuedDatabase(
    rethrowAsDatabaseError(() => wrapAsConnection(open(name))),
    onFailure,
  );

export async function deleteDatabase(name: string): Promise<void> {
  inMemoryDatabases.get(name)?.close();
  inMemoryDatabases.delete(name);
  if (testDatabaseSettings.folder) rmSync(join(testDatabaseSettings.folder, name), { force: true });
}

export async function deleteDatabaseTransactionLogs(name: string): Promise<void> {
  if (!testDatabaseSettings.folder) return;
  for (const suffix of ['-wal', '-shm', '-journal']) {
    rmSync(join(testDatabaseSettings.folder, name + suffix), { force: true });
  }
}

function wrapAsConnection(database: BetterSqlite.Database): ClosableDatabaseConnection {
  const call = async <Result>(
    sql: string,
    params: readonly SqlValue[],
    work: () => Result,
  ): Promise<Result> =>
    rethrowAsDatabaseError(() => {
      testDatabaseSettings.beforeStatement?.(sql, params);
      return work();
    });
  const first = (sql: string, params: readonly SqlValue[]): unknown => {
    // Databases in memory do not support write-ahead logging. Return what a database on the disk
    // would return, so that the app does not log a warning.
    if (database.memory && sql === 'PRAGMA journal_mode;') return { journal_mode: 'wal' };
    return database.prepare(sql).get(...params) ?? null;
  };
  return {
    execute: (script) => call(script, [], () => void database.exec(script)),
    run: (sql, params = []) =>
      call(sql, params, () => ({ changes: database.prepare(sql).run(...params).changes })),
    first: (sql, params = []) => call(sql, params, () => first(sql, params) as never),
    all: (sql, params = []) =>
      call(sql, params, () => database.prepare(sql).all(...params) as never[]),
    close: async () => {
      if (!database.memory) database.close();
    },
  };
}

function rethrowAsDatabaseError<Result>(work: () => Result): Result {
  try {
    return work();
  } catch (error) {
    throw DatabaseError.from(error);
  }
}
