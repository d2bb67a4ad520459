import type { Database } from '@/platform/database';
import type { MessageRow } from '../db/schema';

interface UnsentRows {
  rows: MessageRow[];
  /** How many unsent messages could not be read. */
  lostCount: number | 'unknown';
}

const IS_UNSENT_SQL = "sync_status IN ('local', 'pending', 'failed')";

/** The maximum number of queries on a damaged file. More would keep the user waiting too long. */
const MAX_QUERY_COUNT = 5000;

/**
 * Reads the messages that are not uploaded yet, as far as possible in a damaged file. Never
 * rejects. The file may have the schema of an earlier app version, so columns can be missing.
 */
export async function readUnsentRows(database: Database): Promise<UnsentRows> {
  try {
    const table = await database.first("SELECT 1 FROM sqlite_master WHERE name = 'messages'");
    if (!table) return { rows: [], lostCount: 0 };
    // Read the table itself, because a damaged index may lack rows.
    const rows = await database.all<MessageRow>(
      `SELECT * FROM messages NOT INDEXED WHERE ${IS_UNSENT_SQL}`,
    );
    return { rows: rows.filter(isCompleteRow), lostCount: 0 };
  } catch {
    return readAroundDamage(database);
  }
}

/**
 * Reads as many rows of a damaged file as possible. Damage affects whole pages of the file, and
 * rows on other pages can still be read.
 */
async function readAroundDamage(database: Database): Promise<UnsentRows> {
  // With this setting, SQLite also reads a file whose end is missing.
  await database.execute('PRAGMA writable_schema = ON;').catch(() => undefined);
  const indexedRows = await database
    .all<{ rowid: number }>(
      `SELECT rowid FROM messages INDEXED BY idx_sync_status WHERE ${IS_UNSENT_SQL} ORDER BY rowid`,
    )
    .catch(() => null);
  const firstRowId = indexedRows?.[0]?.rowid ?? 1;
  const lastRowId = indexedRows?.at(-1)?.rowid ?? (await findLastRowId(database));
  const rows: MessageRow[] = [];
  let readCount = 0;

  /** Reads a range of rows. If that fails, reads the two halves of the range separately. */
  const readRange = async (from: number, to: number): Promise<void> => {
    if (from > to || readCount >= MAX_QUERY_COUNT) return;
    readCount += 1;
    try {
      const found = await database.all<MessageRow>(
        `SELECT * FROM messages NOT INDEXED WHERE rowid BETWEEN ? AND ? AND ${IS_UNSENT_SQL}`,
        [from, to],
      );
      rows.push(...found.filter(isCompleteRow));
    } catch {
      if (from === to) return;
      const middle = Math.floor((from + to) / 2);
      await readRange(from, middle);
      await readRange(middle + 1, to);
    }
  };
  await readRange(firstRowId, lastRowId);
  // Without an intact index, the original number of unsent messages is unknown.
  const lostCount = indexedRows ? Math.max(0, indexedRows.length - rows.length) : 'unknown';
  return { rows, lostCount };
}

/**
 * Returns the id of the last row. If the last page is damaged, returns an id that is high enough
 * for the search, which stops after `MAX_QUERY_COUNT` queries.
 */
async function findLastRowId(database: Database): Promise<number> {
  const query = (statement: string) =>
    database.first<{ last: number | null }>(statement).catch(() => null);
  const row =
    (await query('SELECT MAX(rowid) AS last FROM messages NOT INDEXED')) ??
    (await query(`SELECT ${MAX_QUERY_COUNT} AS last FROM sqlite_master WHERE name = 'messages'`));
  return row?.last ?? 0;
}

/** Whether a row has all required values. An incomplete row would make the insert of all rows fail. */
export const isCompleteRow = ({ id, chat_id, role, content, created_at }: MessageRow): boolean =>
  [id, chat_id, role, content].every((text) => typeof text === 'string') &&
  typeof created_at === 'number';
