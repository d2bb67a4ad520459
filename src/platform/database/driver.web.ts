import { runStatement } from './runStatement';
import { startWorker, type SqliteWorker } from './sqliteWorker';
import type { DatabaseDriver, SqlValue } from './types';

/** Identifies the database in messages to the worker. Each worker has only one. */
const WORKER_DATABASE = { nativeDatabaseId: 1 };

export async function openDatabaseFile(name: string): Promise<DatabaseDriver> {
  const worker = await startWorker(async (send) => {
    await send('open', { ...WORKER_DATABASE, databasePath: getDatabasePath(name), options: {} });
    // Turn on exclusive mode, because browsers lack the shared memory that write-ahead logging
    // otherwise needs. Write-ahead logging makes writes five times as fast.
    await send('exec', { ...WORKER_DATABASE, source: 'PRAGMA locking_mode = EXCLUSIVE;' });
  });
  return createDriver(worker);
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

/** Does nothing, because `deleteDatabase` deletes the transaction logs, too. */
export const deleteDatabaseTransactionLogs = (_name: string): Promise<void> => Promise.resolve();

const getDatabasePath = (name: string): string => `./${name}`;

function createDriver({ send, end }: SqliteWorker): DatabaseDriver {
  let lastStatementId = 0;
  const run = (sql: string, params?: readonly SqlValue[]) => {
    lastStatementId += 1;
    const ids = { ...WORKER_DATABASE, nativeStatementId: lastStatementId };
    return runStatement(send, ids, sql, params);
  };

  return {
    execute: (source) => send('exec', { ...WORKER_DATABASE, source }),
    async run(sql, params) {
      const { changes } = await run(sql, params);
      return { changes };
    },
    /** Reads all rows, so the query should return only one. */
    async first<Row extends object>(sql: string, params?: readonly SqlValue[]) {
      const { rows } = await run(sql, params);
      // The cast is necessary, because the caller knows the columns of the query.
      return (rows[0] ?? null) as Row | null;
    },
    async all<Row extends object>(sql: string, params?: readonly SqlValue[]) {
      const { rows } = await run(sql, params);
      return rows as Row[];
    },
    async close() {
      try {
        await send('close', WORKER_DATABASE);
      } finally {
        end();
      }
    },
  };
}
