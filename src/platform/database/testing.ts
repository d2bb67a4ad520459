import { rmSync } from 'node:fs';
import { join } from 'node:path';
import BetterSqlite from 'better-sqlite3';
import { DatabaseError } from './DatabaseError';
import { queued } from './queued';
import type { Database, Driver, SqlValue } from './types';

export { DatabaseError, type DatabaseFailure } from './DatabaseError';
export { isOutOfRoom } from './isOutOfRoom';
export type { Connection, Database, RunResult, SqlRow, SqlValue } from './types';

interface TestDatabases {
  /** Where the files lie. Without a folder they are kept in memory until they are deleted. */
  folder: string | null;
  /** Sees every statement before SQLite does, and may throw in its place. */
  beforeStatement: ((sql: string, params: readonly SqlValue[]) => void) | null;
}

/** What a test sets to look at the database, or to make it fail. */
export const testDatabases: TestDatabases = { folder: null, beforeStatement: null };

const inMemory = new Map<string, BetterSqlite.Database>();

const open = (name: string): BetterSqlite.Database => {
  if (testDatabases.folder) {
    const database = new BetterSqlite(join(testDatabases.folder, name), { timeout: 0 });
    // Devices have no defensive mode either.
    return database.unsafeMode();
  }
  const database = inMemory.get(name) ?? new BetterSqlite(':memory:');
  inMemory.set(name, database);
  return database;
};

/** Real SQLite in this process, behind the same queue as on a device. */
export const openDatabase = async (
  name: string,
  onFailure?: (error: unknown) => void,
): Promise<Database> =>
  queued(
    attempt(() => driverOver(open(name))),
    onFailure,
  );

export async function deleteDatabase(name: string): Promise<void> {
  inMemory.get(name)?.close();
  inMemory.delete(name);
  if (testDatabases.folder) rmSync(join(testDatabases.folder, name), { force: true });
}

export async function deleteCompanions(name: string): Promise<void> {
  if (!testDatabases.folder) return;
  for (const suffix of ['-wal', '-shm', '-journal']) {
    rmSync(join(testDatabases.folder, name + suffix), { force: true });
  }
}

function driverOver(database: BetterSqlite.Database): Driver {
  const call = async <Result>(
    sql: string,
    params: readonly SqlValue[],
    work: () => Result,
  ): Promise<Result> =>
    attempt(() => {
      testDatabases.beforeStatement?.(sql, params);
      return work();
    });
  const first = (sql: string, params: readonly SqlValue[]): unknown => {
    // What lives in memory has no log, and the tests need no warning of that.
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

function attempt<Result>(work: () => Result): Result {
  try {
    return work();
  } catch (error) {
    throw DatabaseError.from(error);
  }
}
