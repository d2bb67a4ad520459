import { runStatement } from './runStatement';
import { startWorker, type SqliteWorker } from './sqliteWorker';
import type { ClosableDatabaseConnection, SqlValue } from './types';

/**
 * The id of the database in messages to the worker. The id is always 1, because each worker opens
 * only one database.
 */
const WORKER_DATABASE_HANDLE = { nativeDatabaseId: 1 };

export async function openDatabaseFile(name: string): Promise<ClosableDatabaseConnection> {
  const worker = await startWorker(async (send) => {
    await send('open', {
      ...WORKER_DATABASE_HANDLE,
      databasePath: getDatabasePath(name),
      options: {},
    });
    // In browsers, SQLite supports write-ahead logging only in exclusive locking mode. The caller
    // can then run "PRAGMA journal_mode = WAL" to make writes five times as fast.
    await send('exec', { ...WORKER_DATABASE_HANDLE, source: 'PRAGMA locking_mode = EXCLUSIVE;' });
  });
  return wrapAsConnection(worker);
}

/** Deletes the database file, and the transaction logs that SQLite may have left. */
export async function deleteDatabase(name: string): Promise<void> {
  const worker = await startWorker(async (send) => {
    for (const suffix of ['', '-wal', '-shm', '-journal']) {
      await send('deleteDatabase', { databasePath: getDatabasePath(name) + suffix });
    }
  });
  worker.end();
}

/**
 * There is nothing to do in browsers, because `deleteDatabase` also deletes the transaction logs.
 */
export const deleteDatabaseTransactionLogs = (_name: string): Promise<void> => Promise.resolve();

const getDatabasePath = (name: string): string => `./${name}`;

function wrapAsConnection({ send, end }: SqliteWorker): ClosableDatabaseConnection {
  const runInWorker = (sql: string, params?: readonly SqlValue[]) =>
    runStatement(send, WORKER_DATABASE_HANDLE, sql, params);

  return {
    execute: (source) => send('exec', { ...WORKER_DATABASE_HANDLE, source }),
    async run(sql, params) {
      const { changes } = await runInWorker(sql, params);
      return { changes };
    },
    /**
     * Returns the first row, or null if there is none. Reads all rows of the result, so queries
     * with many rows are slow.
     */
    async first<Row extends object>(sql: string, params?: readonly SqlValue[]) {
      const { rows } = await runInWorker(sql, params);
      // TypeScript does not know the columns that the query returns, so trust the type from the
      // caller.
      return (rows[0] ?? null) as Row | null;
    },
    async all<Row extends object>(sql: string, params?: readonly SqlValue[]) {
      const { rows } = await runInWorker(sql, params);
      return rows as Row[];
    },
    async close() {
      try {
        await send('close', WORKER_DATABASE_HANDLE);
      } finally {
        end();
      }
    },
  };
}
