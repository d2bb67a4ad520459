import type { Database } from '@/platform/database';
import type { MessageRow } from '../db/schema';

interface UnsentMessageRows {
  rows: MessageRow[];
  /** How many unsent messages could not be read. */
  lostCount: number | 'unknown';
}

const FIND_MESSAGES_TABLE_SQL = "SELECT 1 FROM sqlite_master WHERE name = 'messages'";
const IS_UNSENT_SQL = "sync_status IN ('local', 'pending', 'failed')";

/**
 * The maximum number of queries on a damaged file. More queries would keep the user waiting too
 * long.
 */
const MAX_RECOVERY_QUERIES = 5000;

/**
 * Used instead of the id of the last row if that id cannot be read. No device has this many
 * messages.
 */
const MAX_ROW_ID = 2 ** 24;

/**
 * Reads the messages that are not uploaded yet. If the file is damaged, reads as many of them as
 * possible. Never rejects. The file may have the schema of an earlier app version, so columns can
 * be missing.
 */
export async function readUnsentMessageRows(database: Database): Promise<UnsentMessageRows> {
  try {
    const table = await database.first(FIND_MESSAGES_TABLE_SQL);
    if (!table) return { rows: [], lostCount: 0 };
    // Read the table without its indexes, because a damaged index may lack rows.
    const unsentRows = await database.all<MessageRow>(
      `SELECT * FROM messages NOT INDEXED WHERE ${IS_UNSENT_SQL}`,
    );
    const rows = unsentRows.filter(isCompleteRow);
    return { rows, lostCount: unsentRows.length - rows.length };
  } catch {
    return readUndamagedMessageRows(database);
  }
}

/**
 * Reads as many rows of a damaged file as possible. Damage affects whole pages of the file, and
 * rows on other pages can still be read.
 */
async function readUndamagedMessageRows(database: Database): Promise<UnsentMessageRows> {
  // With this setting, SQLite also reads a file whose end is missing.
  await database.execute('PRAGMA writable_schema = ON;').catch(() => undefined);
  const indexedRows = await database
    .all<{ rowid: number }>(
      `SELECT rowid FROM messages INDEXED BY idx_sync_status WHERE ${IS_UNSENT_SQL} ORDER BY rowid`,
    )
    .catch(() => null);
  const firstId = indexedRows?.[0]?.rowid;
  const lastId = indexedRows?.at(-1)?.rowid;
  // Search only between the first and the last unsent message of the index, because each damaged
  // range costs many queries. If the index is damaged or lists no unsent messages, search the whole
  // table. If the index can be read but lacks entries, unsent messages before its first and after its
  // last entry are neither found nor counted.
  const rows = await readRowsInRange(database, {
    from: firstId ?? 1,
    to: lastId ?? (await findLastRowId(database)),
  });
  // Without an intact index, the original number of unsent messages is unknown.
  const lostCount = indexedRows ? Math.max(0, indexedRows.length - rows.length) : 'unknown';
  return { rows, lostCount };
}

/**
 * Returns the id of the last row. If the last page of the file is damaged, returns `MAX_ROW_ID`
 * instead. If not even the schema can be read, returns 0, because all further queries would fail.
 */
async function findLastRowId(database: Database): Promise<number> {
  try {
    const row = await database.first<{ last: number | null }>(
      'SELECT MAX(rowid) AS last FROM messages NOT INDEXED',
    );
    return row?.last ?? 0;
  } catch {
    const table = await database.first(FIND_MESSAGES_TABLE_SQL).catch(() => null);
    return table ? MAX_ROW_ID : 0;
  }
}

/**
 * Reads the unsent messages between two row ids. If that fails, reads the two halves of the range
 * separately, and so on, until only the damaged rows are left out.
 */
async function readRowsInRange(
  database: Database,
  wholeRange: { from: number; to: number },
): Promise<MessageRow[]> {
  const rows: MessageRow[] = [];
  /** Ends with the lowest ids. The ranges at the beginning are larger. */
  const remainingRanges = [wholeRange];
  for (let queryCount = 0; queryCount < MAX_RECOVERY_QUERIES; queryCount += 1) {
    // Start with the lowest ids, because the last part of `wholeRange` may contain no rows. If many
    // rows are damaged, this takes too long. So after half of the allowed queries, continue with
    // the largest ranges.
    const isTakingTooLong = queryCount > MAX_RECOVERY_QUERIES / 2;
    const range = isTakingTooLong ? remainingRanges.shift() : remainingRanges.pop();
    if (!range) break;
    const { from, to } = range;
    try {
      const found = await database.all<MessageRow>(
        `SELECT * FROM messages NOT INDEXED WHERE rowid BETWEEN ? AND ? AND ${IS_UNSENT_SQL}`,
        [from, to],
      );
      rows.push(...found.filter(isCompleteRow));
    } catch {
      const middle = Math.floor((from + to) / 2);
      if (from < to) remainingRanges.push({ from: middle + 1, to }, { from, to: middle });
    }
  }
  return rows;
}

/** Whether a row has all required values. An incomplete row would make the insert of all rows fail. */
export const isCompleteRow = ({ id, chat_id, role, content, created_at }: MessageRow): boolean =>
  [id, chat_id, role, content].every((text) => typeof text === 'string') &&
  typeof created_at === 'number';
