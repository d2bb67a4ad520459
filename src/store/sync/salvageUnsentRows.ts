import type { TransactionalDatabase } from '@/platform/database';
import type { MessageRow } from '../db/schema';

export const FIND_MESSAGES_TABLE_SQL = "SELECT 1 FROM sqlite_master WHERE name = 'messages'";
export const IS_UNSENT_SQL = "sync_status IN ('local', 'pending', 'failed')";

/** The maximum number of queries. More queries would keep the user waiting too long. */
const MAX_QUERIES = 5000;

/**
 * The upper limit for row ids, used if the id of the last row cannot be read. No device has this
 * many messages.
 */
const MAX_ROW_ID_TO_SEARCH = 2 ** 24;

export interface SalvagedRows {
  rows: MessageRow[];
  /** The number of unsent messages in the file, including unreadable ones. */
  totalCount: number | 'unknown';
}

/**
 * Reads as many unsent messages of a damaged database as possible. Damage affects whole pages of
 * the file, and rows on other pages can still be read. Never rejects.
 */
export async function salvageUnsentRows(database: TransactionalDatabase): Promise<SalvagedRows> {
  // Let SQLite read a file whose end is missing. This setting is not reset, because the caller
  // closes the connection and deletes the file after the backup.
  await database.execute('PRAGMA writable_schema = ON;').catch(() => undefined);
  // The index lists all unsent messages, including the unreadable ones, unless it is damaged, too.
  const indexedRows = await database
    .all<{ rowid: number }>(
      `SELECT rowid FROM messages INDEXED BY idx_sync_status WHERE ${IS_UNSENT_SQL} ORDER BY rowid`,
    )
    .catch(() => null);
  const lastId = await findLastRowId(database, indexedRows?.at(-1)?.rowid);
  const rows = await readReadableRows(database, lastId);
  return { rows, totalCount: indexedRows?.length ?? 'unknown' };
}

/**
 * Returns an upper limit for the row ids of unsent messages. This is usually the id of the last
 * row, but that id cannot be read if the row is damaged.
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

interface RowIdRange {
  from: number;
  to: number;
}

/**
 * Reads the unsent messages up to a row id. If a query fails, reads the two halves of its range
 * separately, until only damaged rows are left out or `MAX_QUERIES` is reached.
 */
async function readReadableRows(
  database: TransactionalDatabase,
  lastId: number,
): Promise<MessageRow[]> {
  const foundRows: MessageRow[][] = [];
  let unreadRanges: RowIdRange[] = [{ from: 1, to: lastId }];
  for (let queryCount = 0; queryCount < MAX_QUERIES && unreadRanges.length > 0; queryCount += 1) {
    // Read the lowest ids first, because there may be no messages near `lastId`. Later, read the
    // largest ranges first, because damaged rows among the lowest ids could use up all queries.
    const isFirstHalf = queryCount < MAX_QUERIES / 2;
    const range = isFirstHalf ? findLowestRange(unreadRanges) : findLargestRange(unreadRanges);
    const rows = await readRange(database, range).catch(() => null);
    if (rows) foundRows.push(rows);
    unreadRanges = unreadRanges.filter((other) => other !== range);
    if (!rows) unreadRanges.push(...splitRange(range));
  }
  return foundRows.flat();
}

const readRange = (database: TransactionalDatabase, { from, to }: RowIdRange) =>
  database.all<MessageRow>(
    `SELECT * FROM messages NOT INDEXED WHERE rowid BETWEEN ? AND ? AND ${IS_UNSENT_SQL}`,
    [from, to],
  );

const findLowestRange = (ranges: RowIdRange[]): RowIdRange =>
  ranges.reduce((lowest, range) => (range.from < lowest.from ? range : lowest));

const findLargestRange = (ranges: RowIdRange[]): RowIdRange =>
  ranges.reduce((largest, range) =>
    range.to - range.from > largest.to - largest.from ? range : largest,
  );

/** Returns the two halves of the range, or no ranges if it contains only one id. */
function splitRange({ from, to }: RowIdRange): RowIdRange[] {
  if (from >= to) return [];
  const middle = Math.floor((from + to) / 2);
  return [
    { from, to: middle },
    { from: middle + 1, to },
  ];
}
