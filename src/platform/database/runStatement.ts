import type { SendToWorker } from './sqliteWorker';
import type { SqlRow, SqlValue } from './types';

/**
 * The ids that identify a database and a statement in messages to the worker. Each new statement
 * needs a new `nativeStatementId`.
 */
interface DatabaseAndStatementIds {
  nativeDatabaseId: number;
  nativeStatementId: number;
}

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
  ids: DatabaseAndStatementIds,
  firstRowValues: SqlValue[],
): Promise<SqlRow[]> {
  // Without a first row, the query has no results. Do not send "getAll", because it would run the
  // query again.
  if (firstRowValues.length === 0) return [];
  const [columns, otherRows] = await Promise.all([
    send('getColumnNames', ids),
    send('getAll', ids),
  ]);
  return [firstRowValues, ...otherRows].map((values) => toRow(columns, values));
}

/**
 * Runs a statement in the SQLite worker, which expects these messages:
 *
 * 1. "prepare" compiles the statement.
 * 2. "run" carries out a change, or returns the first row of a query.
 * 3. "getColumnNames" and "getAll" return the names of the columns and the other rows.
 * 4. "finalize" frees the statement.
 *
 * The worker handles messages in order, so this function sends some of them together, without
 * waiting for each response.
 */
export async function runStatement(
  send: SendToWorker,
  ids: DatabaseAndStatementIds,
  sql: string,
  params: readonly SqlValue[] = [],
): Promise<{ changes: number; rows: SqlRow[] }> {
  const bindings = {
    bindParams: Object.fromEntries(params.entries()),
    bindBlobParams: {},
    shouldPassAsArray: true,
  };
  try {
    const [, { changes, firstRowValues }] = await Promise.all([
      send('prepare', { ...ids, source: sql }),
      send('run', { ...ids, ...bindings }),
    ]);
    return { changes, rows: await readRows(send, ids, firstRowValues) };
  } finally {
    // Ignore errors of "finalize". If the statement has failed, "finalize" fails with the same
    // error.
    send('finalize', ids).catch(() => undefined);
  }
}
