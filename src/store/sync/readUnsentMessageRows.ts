import type { TransactionalDatabase } from '@/platform/database';
import type { MessageRow } from '../db/schema';
import {
  FIND_MESSAGES_TABLE_SQL,
  IS_UNSENT_SQL,
  salvageUnsentRows,
  type SalvagedRows,
} from './salvageUnsentRows';

interface UnsentMessageRows {
  rows: MessageRow[];
  /** How many unsent messages could not be read. */
  lostCount: number | 'unknown';
}

/**
 * Reads as many unsent messages as possible, even if the database is damaged. Rows from earlier app
 * versions may lack columns. Never rejects.
 */
export async function readUnsentMessageRows(
  database: TransactionalDatabase,
): Promise<UnsentMessageRows> {
  // Even if the query for all rows fails, queries for fewer rows may still succeed.
  const { rows: foundRows, totalCount } = await readAllUnsentRows(database).catch(() =>
    salvageUnsentRows(database),
  );
  const rows = foundRows.filter(isCompleteRow);
  const lostCount = totalCount === 'unknown' ? totalCount : Math.max(0, totalCount - rows.length);
  return { rows, lostCount };
}

async function readAllUnsentRows(database: TransactionalDatabase): Promise<SalvagedRows> {
  const table = await database.first(FIND_MESSAGES_TABLE_SQL);
  if (!table) return { rows: [], totalCount: 0 };
  // Read the table without its indexes, because a damaged index may lack rows.
  const rows = await database.all<MessageRow>(
    `SELECT * FROM messages NOT INDEXED WHERE ${IS_UNSENT_SQL}`,
  );
  return { rows, totalCount: rows.length };
}

/**
 * Whether a row has all required values. An incomplete row would make the insert of all rows fail.
 */
export const isCompleteRow = ({ id, chat_id, role, content, created_at }: MessageRow): boolean =>
  [id, chat_id, role, content].every((text) => typeof text === 'string') &&
  typeof created_at === 'number';
