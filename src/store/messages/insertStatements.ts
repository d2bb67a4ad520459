import type { SqlValue } from '@/platform/database';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import type { SqlWithParams } from '../db/sql';

/**
 * The maximum number of rows in one statement. As high as possible, because each statement is slow.
 * All SQLite versions allow 999 parameters.
 */
export const MAX_ROWS_PER_STATEMENT = Math.floor(999 / MESSAGE_COLUMNS.length);

const ROW_PLACEHOLDERS = `(${MESSAGE_COLUMNS.map(() => '?').join(', ')})`;

const COLUMN_ASSIGNMENTS_SQL = MESSAGE_COLUMNS.filter((column) => column !== 'id')
  .map((column) => `${column} = excluded.${column}`)
  .join(', ');

/**
 * Replaces the stored row with the new row. Keeps the stored row if it contains an edit that the
 * server does not have yet, and the new row is an older version from the server.
 */
const OVERWRITE_CLAUSE = `ON CONFLICT (id) DO UPDATE SET ${COLUMN_ASSIGNMENTS_SQL}
  WHERE (excluded.server_message_id IS NOT NULL AND messages.sync_status = 'pending'
    AND messages.version > excluded.version) IS NOT TRUE`;

/** Builds statements that insert the rows in the given order, and overwrite rows with the same id. */
export const buildUpsertStatements = (rows: readonly MessageRow[]): SqlWithParams[] =>
  buildBatchInserts(rows, OVERWRITE_CLAUSE);

/** Builds statements that insert only the rows whose ids are not stored yet. */
export const buildInsertStatements = (rows: readonly MessageRow[]): SqlWithParams[] =>
  buildBatchInserts(rows, 'ON CONFLICT (id) DO NOTHING');

function buildBatchInserts(rows: readonly MessageRow[], conflictClause: string): SqlWithParams[] {
  const statements: SqlWithParams[] = [];
  for (let start = 0; start < rows.length; start += MAX_ROWS_PER_STATEMENT) {
    const batch = rows.slice(start, start + MAX_ROWS_PER_STATEMENT);
    const params: SqlValue[] = [];
    for (const row of batch) {
      for (const column of MESSAGE_COLUMNS) params.push(row[column]);
    }
    statements.push({
      text: `INSERT INTO messages (${MESSAGE_COLUMNS.join(', ')})
        VALUES ${batch.map(() => ROW_PLACEHOLDERS).join(', ')} ${conflictClause}`,
      params,
    });
  }
  return statements;
}
