import type { SqlValue } from '@/platform/database';
import { MESSAGE_COLUMNS, type MessageRow } from '../db/schema';
import type { Sql } from '../db/sql';

/** One statement costs more than its rows, and every SQLite takes 999 parameters. */
const ROWS_PER_STATEMENT = Math.floor(999 / MESSAGE_COLUMNS.length);

const GROUP = `(${MESSAGE_COLUMNS.map(() => '?').join(', ')})`;
const OVERWRITE = MESSAGE_COLUMNS.filter((column) => column !== 'id')
  .map((column) => `${column} = excluded.${column}`)
  .join(', ');

/** The statements that store the rows in their order, each in place of the row with its id. */
export function upserts(rows: readonly MessageRow[]): Sql[] {
  const statements: Sql[] = [];
  for (let start = 0; start < rows.length; start += ROWS_PER_STATEMENT) {
    const batch = rows.slice(start, start + ROWS_PER_STATEMENT);
    const params: SqlValue[] = [];
    for (const row of batch) for (const column of MESSAGE_COLUMNS) params.push(row[column]);
    statements.push({
      text: `INSERT INTO messages (${MESSAGE_COLUMNS.join(', ')})
        VALUES ${batch.map(() => GROUP).join(', ')}
        ON CONFLICT (id) DO UPDATE SET ${OVERWRITE}`,
      params,
    });
  }
  return statements;
}
