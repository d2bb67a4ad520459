import type { SqlValue } from '@/platform/database';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import type { Sql } from '../db/sql';

/** One statement costs more than its rows, and every SQLite takes 999 parameters. */
const ROWS_PER_STATEMENT = Math.floor(999 / MESSAGE_COLUMNS.length);

const GROUP = `(${MESSAGE_COLUMNS.map(() => '?').join(', ')})`;

/**
 * What the server has may be a copy made before an edit on this device, which has yet to travel.
 * Such a copy must not take the edit back.
 */
const OVERWRITE = `ON CONFLICT (id) DO UPDATE SET ${MESSAGE_COLUMNS.filter(
  (column) => column !== 'id',
)
  .map((column) => `${column} = excluded.${column}`)
  .join(', ')}
  WHERE (excluded.server_message_id IS NOT NULL AND messages.sync_status = 'pending'
    AND messages.version > excluded.version) IS NOT TRUE`;

/** The statements that store the rows in their order, each in place of the row with its id. */
export const upserts = (rows: readonly MessageRow[]): Sql[] => inserts(rows, OVERWRITE);

/** The statements that store the rows whose ids are not stored yet. */
export const additions = (rows: readonly MessageRow[]): Sql[] =>
  inserts(rows, 'ON CONFLICT (id) DO NOTHING');

function inserts(rows: readonly MessageRow[], onConflict: string): Sql[] {
  const statements: Sql[] = [];
  for (let start = 0; start < rows.length; start += ROWS_PER_STATEMENT) {
    const batch = rows.slice(start, start + ROWS_PER_STATEMENT);
    const params: SqlValue[] = [];
    for (const row of batch) for (const column of MESSAGE_COLUMNS) params.push(row[column]);
    statements.push({
      text: `INSERT INTO messages (${MESSAGE_COLUMNS.join(', ')})
        VALUES ${batch.map(() => GROUP).join(', ')} ${onConflict}`,
      params,
    });
  }
  return statements;
}
