import type { SqlValue } from '@/platform/database';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import type { DatabaseOrTransaction, RunningTransaction } from './sqlExecutor';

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

/**
 * Inserts the rows in the given order, and overwrites stored rows with the same id. More than
 * `MAX_ROWS_PER_STATEMENT` rows need a transaction.
 */
export const upsertMessageRows = (
  db: DatabaseOrTransaction,
  rows: readonly MessageRow[],
): Promise<void> => insertRows(db, rows, OVERWRITE_CLAUSE);

/** Inserts only the rows whose ids are not stored yet, because the stored rows may be newer. */
export const insertMissingMessageRows = (
  transaction: RunningTransaction,
  rows: readonly MessageRow[],
): Promise<void> => insertRows(transaction, rows, 'ON CONFLICT (id) DO NOTHING');

async function insertRows(
  db: DatabaseOrTransaction,
  rows: readonly MessageRow[],
  conflictClause: string,
): Promise<void> {
  for (let start = 0; start < rows.length; start += MAX_ROWS_PER_STATEMENT) {
    const batch = rows.slice(start, start + MAX_ROWS_PER_STATEMENT);
    const params: SqlValue[] = [];
    for (const row of batch) {
      // Rows that an earlier app version has saved may lack columns.
      for (const column of MESSAGE_COLUMNS) params.push(row[column] ?? null);
    }
    await db.run({
      text: `INSERT INTO messages (${MESSAGE_COLUMNS.join(', ')})
        VALUES ${batch.map(() => ROW_PLACEHOLDERS).join(', ')} ${conflictClause}`,
      params,
    });
  }
}
