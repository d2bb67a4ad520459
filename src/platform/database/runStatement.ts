import type { SendToWorker } from './sqliteWorker';
import type { SqlRow, SqlValue } from './types';

/** The id by which the worker finds an open database. */
interface WorkerDatabaseHandle {
  nativeDatabaseId: number;
}

/** The ids by which the worker finds a statement and its database. */
interface WorkerStatementHandle extends WorkerDatabaseHandle {
  nativeStatementId: number;
}

let lastStatementId = 0;

function toRow(columns: string[], values: SqlValue[]): SqlRow {
  const row: SqlRow = {};
  columns.forEach((column, i) => {
    row[column] = values[i] ?? null;
  });
  return row;
}

/** Reads all rows of a statement that the worker has begun to run. */
async function readRows(
  send: SendToWorker,
  statement: WorkerStatementHandle,
  firstRowValues: SqlValue[],
): Promise<SqlRow[]> {
  // Without a first row, the query has no results. Do not send "getAll", because it would run the
  // query again.
  if (firstRowValues.length === 0) return [];
  const [columns, otherRows] = await Promise.all([
    send('getColumnNames', statement),
    send('getAll', statement),
  ]);
  return [firstRowValues, ...otherRows].map((values) => toRow(columns, values));
}

/**
 * Runs a statement in the SQLite worker. "run" returns the first row of a query, and "getAll"
 * returns the other rows. The worker handles messages in order, so some messages are sent without
 * waiting for the previous response.
 */
export async function runStatement(
  send: SendToWorker,
  database: WorkerDatabaseHandle,
  sql: string,
  params: readonly SqlValue[] = [],
): Promise<{ changes: number; rows: SqlRow[] }> {
  lastStatementId += 1;
  const statement = { ...database, nativeStatementId: lastStatementId };
  const bindings = {
    // The worker expects an object like `{ 0: 'first', 1: 'second' }`.
    bindParams: Object.fromEntries(params.entries()),
    bindBlobParams: {},
    shouldPassAsArray: true,
  };
  try {
    const [, { changes, firstRowValues }] = await Promise.all([
      send('prepare', { ...statement, source: sql }),
      send('run', { ...statement, ...bindings }),
    ]);
    return { changes, rows: await readRows(send, statement, firstRowValues) };
  } finally {
    // Ignore errors of "finalize". If the statement has failed, "finalize" fails with the same
    // error.
    send('finalize', statement).catch(() => undefined);
  }
}
