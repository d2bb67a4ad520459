import { startWorker, type SqliteWorker } from './sqliteWorker';
import type { DatabaseDriver, SqlRow, SqlValue } from './types';

/** The worker's response when it has begun to run a statement. */
interface FirstStepResult {
  changes: number;
  /** Empty if the statement returns no rows. */
  firstRowValues: SqlValue[];
}

/** Identifies the database in messages to the worker. Each worker has only one. */
const WORKER_DATABASE = { nativeDatabaseId: 1 };

export async function openDriver(name: string): Promise<DatabaseDriver> {
  const worker = await startWorker(async (send) => {
    await send('open', { ...WORKER_DATABASE, databasePath: getDatabasePath(name), options: {} });
    // Turn on exclusive mode, because browsers lack the shared memory that write-ahead logging
    // otherwise needs. Write-ahead logging makes writes five times as fast.
    await send('exec', { ...WORKER_DATABASE, source: 'PRAGMA locking_mode = EXCLUSIVE;' });
  });
  return createDriver(worker);
}

/** Deletes the database file, and the log files that SQLite may have left. */
export async function deleteDatabase(name: string): Promise<void> {
  const worker = await startWorker(async (send) => {
    for (const suffix of ['', '-wal', '-shm', '-journal']) {
      await send('deleteDatabase', { databasePath: getDatabasePath(name) + suffix });
    }
  });
  worker.end();
}

/** Does nothing, because `deleteDatabase` deletes the log files, too. */
export const deleteLogFiles = (_name: string): Promise<void> => Promise.resolve();

const getDatabasePath = (name: string): string => `./${name}`;

function createDriver({ send, end }: SqliteWorker): DatabaseDriver {
  let lastStatementId = 0;

  /** Reads all rows of a statement that the worker has begun to run. */
  const readRows = async (statement: object, firstRowValues: SqlValue[]): Promise<SqlRow[]> => {
    // Do not ask for more rows if there is no first row, because that would run the statement
    // again.
    if (firstRowValues.length === 0) return [];
    const [columns, otherRows] = await Promise.all([
      send<string[]>('getColumnNames', statement),
      send<SqlValue[][]>('getAll', statement),
    ]);
    return [firstRowValues, ...otherRows].map((values) => toRow(columns, values));
  };

  /**
   * Runs a statement, which takes up to five messages:
   *
   * 1. "prepare" compiles the statement.
   * 2. "run" makes the first step: it carries out a change, or returns the first row of a query.
   * 3. "getColumnNames" and "getAll" return the names of the columns and the other rows.
   * 4. "finalize" frees the statement.
   *
   * The worker handles messages in order, so this only waits for responses that it needs for the
   * next message.
   */
  const runStatement = async (
    sql: string,
    params: readonly SqlValue[] = [],
    { needsRows }: { needsRows: boolean },
  ): Promise<{ changes: number; rows: SqlRow[] }> => {
    lastStatementId += 1;
    const statement = { ...WORKER_DATABASE, nativeStatementId: lastStatementId };
    try {
      const [, { changes, firstRowValues }] = await Promise.all([
        send('prepare', { ...statement, source: sql }),
        send<FirstStepResult>('run', {
          ...statement,
          bindParams: { ...params },
          bindBlobParams: {},
          shouldPassAsArray: true,
        }),
      ]);
      const rows = needsRows ? await readRows(statement, firstRowValues) : [];
      return { changes, rows };
    } finally {
      // Ignore a failure. If the statement has failed, "finalize" only reports the same error
      // again.
      send('finalize', statement).catch(() => undefined);
    }
  };

  return {
    execute: (source) => send('exec', { ...WORKER_DATABASE, source }),
    async run(sql, params) {
      const { changes } = await runStatement(sql, params, { needsRows: false });
      return { changes };
    },
    // The following casts are necessary, because the caller chooses the type of the rows.
    /** Reads all rows, so the query should return only one. */
    async first(sql, params) {
      const { rows } = await runStatement(sql, params, { needsRows: true });
      return (rows[0] ?? null) as never;
    },
    async all(sql, params) {
      const { rows } = await runStatement(sql, params, { needsRows: true });
      return rows as never[];
    },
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
