import type { TransactionalDatabase } from '@/platform/database';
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
const MAX_QUERIES_ON_CORRUPT_DATABASE = 5000;

/**
 * The upper limit for row ids, used if the id of the last row cannot be read. No device has this
 * many messages.
 */
const MAX_ROW_ID_TO_SEARCH = 2 ** 24;

/**
 * Reads the messages that are not uploaded yet, before the database is deleted. If the file is
 * damaged, reads as many messages as possible. If the file comes from an earlier app version,
 * columns can be missing in the rows. Never rejects.
 */
export async function readUnsentMessageRows(
  database: TransactionalDatabase,
): Promise<UnsentMessageRows> {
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
    // Even if a query fails, queries for fewer rows may still succeed.
    return readUndamagedMessageRows(database);
  }
}

/**
 * Reads as many rows of a damaged file as possible. Damage affects whole pages of the file, and
 * rows on other pages can still be read.
 */
async function readUndamagedMessageRows(
  database: TransactionalDatabase,
): Promise<UnsentMessageRows> {
  // By default, SQLite refuses to read a file whose end is missing. With this setting, SQLite reads
  // the remaining part. The setting need not be reset, because it only applies to this connection,
  // which the app closes before it deletes the file.
  await database.execute('PRAGMA writable_schema = ON;').catch(() => undefined);
  const indexedRows = await database
    .all<{ rowid: number }>(
      `SELECT rowid FROM messages INDEXED BY idx_sync_status WHERE ${IS_UNSENT_SQL} ORDER BY rowid`,
    )
    .catch(() => null);
  const lastId = await findLastRowId(database, indexedRows?.at(-1)?.rowid);
  const rows = await readRowsUpTo(database, lastId);
  // The index lists all unsent messages, including the unreadable ones. If the index is damaged,
  // the number of lost messages is unknown.
  const lostCount = indexedRows ? Math.max(0, indexedRows.length - rows.length) : 'unknown';
  return { rows, lostCount };
}

/**
 * Returns the highest row id that the caller must search:
 * - Usually, this is the id of the last row.
 * - If that row is damaged, returns `lastIndexedId`.
 * - If `lastIndexedId` is missing as well, returns `MAX_ROW_ID_TO_SEARCH`.
 * - If there are no rows, or the table cannot be found, returns 0.
 */
async function findLastRowId(
  database: TransactionalDatabase,
  lastIndexedId: number | undefined,
): Promise<number> {
  try {
    const row = await database.first<{ last: number | null }>(
      'SELECT MAX(rowid) AS last FROM messages NOT INDEXED',
    );
    return row?.last ?? 0;
  } catch {
    if (lastIndexedId !== undefined) return lastIndexedId;
    const table = await database.first(FIND_MESSAGES_TABLE_SQL).catch(() => null);
    return table ? MAX_ROW_ID_TO_SEARCH : 0;
  }
}

/**
 * Reads the unsent messages up to a row id. If that fails, reads the two halves of the range
 * separately, and so on, until only the damaged rows are left out, or until the maximum number of
 * queries is reached.
 */
async function readRowsUpTo(
  database: TransactionalDatabase,
  lastId: number,
): Promise<MessageRow[]> {
  const rows: MessageRow[] = [];
  /** The ranges of row ids that must still be read. */
  const unreadRanges = [{ from: 1, to: lastId }];
  const readOrSplit = async ({ from, to }: { from: number; to: number }) => {
    try {
      const found = await database.all<MessageRow>(
        `SELECT * FROM messages NOT INDEXED WHERE rowid BETWEEN ? AND ? AND ${IS_UNSENT_SQL}`,
        [from, to],
      );
      for (const row of found) if (isCompleteRow(row)) rows.push(row);
    } catch {
      const middle = Math.floor((from + to) / 2);
      if (from < to) unreadRanges.push({ from: middle + 1, to }, { from, to: middle });
    }
  };
  for (let queryCount = 0; queryCount < MAX_QUERIES_ON_CORRUPT_DATABASE; queryCount += 1) {
    // Use the first half of the queries for the lowest ids, which are at the end of the list. The
    // highest ids may not exist, because `lastId` can be higher than the id of the last row. If
    // many rows are damaged, some ranges are still unread after that. Use the remaining queries for
    // the largest of these ranges, which are at the start of the list, because they may contain
    // more messages.
    const isFirstHalf = queryCount <= MAX_QUERIES_ON_CORRUPT_DATABASE / 2;
    const range = isFirstHalf ? unreadRanges.pop() : unreadRanges.shift();
    if (!range) break;
    await readOrSplit(range);
  }
  return rows;
}

/** Whether a row has all required values. An incomplete row would make the insert of all rows fail. */
export const isCompleteRow = ({ id, chat_id, role, content, created_at }: MessageRow): boolean =>
  [id, chat_id, role, content].every((text) => typeof text === 'string') &&
  typeof created_at === 'number';
