import { startWorker, type SqliteWorker } from './sqliteWorker';
import type { Driver, SqlRow, SqlValue } from './types';

interface FirstStep {
  changes: number;
  firstRowValues: SqlValue[];
}

/** The worker knows a database and a statement by numbers of ours. */
const DATABASE = { nativeDatabaseId: 1 };

export async function openDriver(name: string): Promise<Driver> {
  const worker = await startWorker(async (send) => {
    await send('open', { ...DATABASE, databasePath: pathOf(name), options: {} });
    // Browsers lack the shared memory that write-ahead logging needs, unless the connection says
    // that it is the only one. Without the log, every write takes five times as long.
    await send('exec', { ...DATABASE, source: 'PRAGMA locking_mode = EXCLUSIVE;' });
  });
  return driverOver(worker);
}

/** What SQLite may have left beside the file goes with it. */
export async function deleteDatabase(name: string): Promise<void> {
  const worker = await startWorker(async (send) => {
    for (const suffix of ['', '-wal', '-shm', '-journal']) {
      await send('deleteDatabase', { databasePath: pathOf(name) + suffix });
    }
  });
  worker.end();
}

export const deleteCompanions = (_name: string): Promise<void> => Promise.resolve();

const pathOf = (name: string): string => `./${name}`;

function driverOver({ send, end }: SqliteWorker): Driver {
  let lastStatement = 0;

  /**
   * Prepares a statement, steps it once and lets `read` ask for more. The worker answers in order,
   * so that only an answer that decides on the next question is waited for.
   */
  const step = async <Result>(
    sql: string,
    params: readonly SqlValue[],
    read: (first: FirstStep, statement: object) => Result | Promise<Result>,
  ): Promise<Result> => {
    const statement = { ...DATABASE, nativeStatementId: ++lastStatement };
    try {
      const [, first] = await Promise.all([
        send('prepare', { ...statement, source: sql }),
        send<FirstStep>('run', {
          ...statement,
          bindParams: { ...params },
          bindBlobParams: {},
          shouldPassAsArray: true,
        }),
      ]);
      return await read(first, statement);
    } finally {
      // After a failure it repeats that failure, or there is nothing to end.
      send('finalize', statement).catch(() => undefined);
    }
  };

  const all = (sql: string, params: readonly SqlValue[] = []): Promise<SqlRow[]> =>
    step(sql, params, async ({ firstRowValues }, statement) => {
      // Asking on after the end would start the statement again.
      if (firstRowValues.length === 0) return [];
      const [columns, others] = await Promise.all([
        send<string[]>('getColumnNames', statement),
        send<SqlValue[][]>('getAll', statement),
      ]);
      return [firstRowValues, ...others].map((values) => toRow(columns, values));
    });

  return {
    execute: (source) => send('exec', { ...DATABASE, source }),
    run: (sql, params = []) => step(sql, params, ({ changes }) => ({ changes })),
    first: async (sql, params) => ((await all(sql, params))[0] ?? null) as never,
    all: (sql, params) => all(sql, params) as Promise<never[]>,
    close: async () => {
      try {
        await send('close', DATABASE);
      } finally {
        end();
      }
    },
  };
}

const toRow = (columns: string[], values: SqlValue[]): SqlRow => {
  const row: SqlRow = {};
  columns.forEach((column, i) => {
    row[column] = values[i] ?? null;
  });
  return row;
};
