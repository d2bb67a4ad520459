import type { SendToWorker } from './sqliteWorker';
import type { SqlRow, SqlValue } from './types';

/** Identifies a statement in messages to the worker. The caller chooses an unused id. */
interface StatementIds {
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
  ids: StatementIds,
  firstRowValues: SqlValue[],
): Promise<SqlRow[]> {
  // Do not ask for more rows if there is no first row, because that would run the statement again.
  if (firstRowValues.length === 0) return [];
  const [columns, otherRows] = await Promise.all([
    send('getColumnNames', ids),
    send('getAll', ids),
  ]);
  return [firstRowValues, ...otherRows].map((values) => toRow(columns, values));
}

/**
 * Runs a statement in the SQLite worker, which takes up to five messages:
 *
 * 1. "prepare" compiles the statement.
 * 2. "run" makes the first step: it carries out a change, or returns the first row of a query.
 * 3. For a query, "getColumnNames" and "getAll" return the names of the columns and the other rows.
 * 4. "finalize" frees the statement.
 *
 * The worker handles messages in order, so this only waits for responses that it needs for the next
 * message.
 */
export async function runStatement(
  send: SendToWorker,
  ids: StatementIds,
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
    // Ignore a failure. If the statement has failed, "finalize" only reports the same error again.
    send('finalize', ids).catch(() => undefined);
  }
}
