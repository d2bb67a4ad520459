import { startWorker, type SqliteWorker } from './sqliteWorker';
import type { DatabaseDriver, SqlRow, SqlValue } from './types';

/** The worker's response to the first step of a statement. */
interface FirstStepResult {
  changes: number;
  firstRowValues: SqlValue[];
}

/** Identifies the database in messages to the worker. Each worker has only one. */
const WORKER_DATABASE = { nativeDatabaseId: 1 };

export async function openDriver(name: string): Promise<DatabaseDriver> {
  const worker = await startWorker(async (send) => {
    await send('open', { ...WORKER_DATABASE, databasePath: getPath(name), options: {} });
    // Write-ahead logging makes writes five times as fast, but needs shared memory, which browsers
    // lack. In exclusive mode, it works without shared memory.
    await send('exec', { ...WORKER_DATABASE, source: 'PRAGMA locking_mode = EXCLUSIVE;' });
  });
  return createDriver(worker);
}

/** Deletes the database file, and the log files that SQLite may have left. */
export async function deleteDatabase(name: string): Promise<void> {
  const worker = await startWorker(async (send) => {
    for (const suffix of ['', '-wal', '-shm', '-journal']) {
      await send('deleteDatabase', { databasePath: getPath(name) + suffix });
    }
  });
  worker.end();
}

/** Does nothing, because `deleteDatabase` deletes the log files, too. */
export const deleteLogFiles = (_name: string): Promise<void> => Promise.resolve();

const getPath = (name: string): string => `./${name}`;

function createDriver({ send, end }: SqliteWorker): DatabaseDriver {
  let lastStatementId = 0;

  /**
   * Runs a statement, and calls `read` to get the remaining rows after the first one. The worker
   * handles messages in order, so this only waits for responses that it needs for the next message.
   */
  const runStatement = async <Result>(
    sql: string,
    params: readonly SqlValue[],
    read: (first: FirstStepResult, statement: object) => Result | Promise<Result>,
  ): Promise<Result> => {
    lastStatementId += 1;
    const statement = { ...WORKER_DATABASE, nativeStatementId: lastStatementId };
    try {
      const [, first] = await Promise.all([
        send('prepare', { ...statement, source: sql }),
        send<FirstStepResult>('run', {
          ...statement,
          bindParams: { ...params },
          bindBlobParams: {},
          shouldPassAsArray: true,
        }),
      ]);
      return await read(first, statement);
    } finally {
      // Ignore a failure: after an error in the statement, this call reports the same error again.
      send('finalize', statement).catch(() => undefined);
    }
  };

  const all = (sql: string, params: readonly SqlValue[] = []): Promise<SqlRow[]> =>
    runStatement(sql, params, async ({ firstRowValues }, statement) => {
      // Do not ask for more rows if there is no first row, because that would run the statement
      // again.
      if (firstRowValues.length === 0) return [];
      const [columns, otherRows] = await Promise.all([
        send<string[]>('getColumnNames', statement),
        send<SqlValue[][]>('getAll', statement),
      ]);
      return [firstRowValues, ...otherRows].map((values) => toRow(columns, values));
    });

  return {
    execute: (source) => send('exec', { ...WORKER_DATABASE, source }),
    run: (sql, params = []) => runStatement(sql, params, ({ changes }) => ({ changes })),
    // The cast is necessary, because the caller chooses the type of the rows.
    first: async (sql, params) => ((await all(sql, params))[0] ?? null) as never,
    all: (sql, params) => all(sql, params) as Promise<never[]>,
    close: async () => {
      try {
        await send('close', WORKER_DATABASE);
      } finally {
        end();
      }
    },
  };
}

function toRow(columns: string[], values: SqlValue[]): SqlRow {
  const row: SqlRow = {};
  columns.forEach((column, i) => {
    row[column] = values[i] ?? null;
  });
  return row;
}
