import type { Database } from '@/platform/database';
import type { MessageRow } from '../db/schema';

interface UnsentRows {
  rows: MessageRow[];
  /** How many could not be read; absent when nobody knows. */
  lostCount?: number;
}

const IS_UNSENT = "sync_status IN ('local', 'pending', 'failed')";

/** A damaged file is not worth more statements than a user waits for. */
const MAX_READS = 5000;

/**
 * What only this device has of the messages, as far as the file gives it back. The file may still
 * have the columns of an earlier version.
 */
export async function readUnsent(database: Database): Promise<UnsentRows> {
  try {
    const table = await database.first("SELECT 1 FROM sqlite_master WHERE name = 'messages'");
    if (!table) return { rows: [], lostCount: 0 };
    // A damaged index may leave out rows that the table has.
    const rows = await database.all<MessageRow>(
      `SELECT * FROM messages NOT INDEXED WHERE ${IS_UNSENT}`,
    );
    return { rows: rows.filter(isWhole), lostCount: 0 };
  } catch {
    return readAroundDamage(database);
  }
}

/** Damage spoils whole pages, and the rows on all others can still be read one by one. */
async function readAroundDamage(database: Database): Promise<UnsentRows> {
  // SQLite then reads also what is left of a file that was cut off.
  await database.execute('PRAGMA writable_schema = ON;').catch(() => undefined);
  const indexed = await database
    .all<{ rowid: number }>(
      `SELECT rowid FROM messages INDEXED BY idx_sync_status WHERE ${IS_UNSENT} ORDER BY rowid`,
    )
    .catch(() => null);
  const last = indexed?.at(-1)?.rowid ?? (await findLastRow(database));
  const rows: MessageRow[] = [];
  let reads = 0;

  const read = async (from: number, to: number): Promise<void> => {
    if (from > to || reads >= MAX_READS) return;
    reads += 1;
    try {
      const found = await database.all<MessageRow>(
        `SELECT * FROM messages NOT INDEXED WHERE rowid BETWEEN ? AND ? AND ${IS_UNSENT}`,
        [from, to],
      );
      rows.push(...found.filter(isWhole));
    } catch {
      if (from === to) return;
      const middle = Math.floor((from + to) / 2);
      await read(from, middle);
      await read(middle + 1, to);
    }
  };
  await read(indexed?.[0]?.rowid ?? 1, last);
  return { rows, lostCount: indexed ? Math.max(0, indexed.length - rows.length) : undefined };
}

/** Where the last page is damaged, only the limit ends the reading. */
async function findLastRow(database: Database): Promise<number> {
  const find = (statement: string) =>
    database.first<{ last: number | null }>(statement).catch(() => null);
  const row =
    (await find('SELECT MAX(rowid) AS last FROM messages NOT INDEXED')) ??
    (await find(`SELECT ${MAX_READS} AS last FROM sqlite_master WHERE name = 'messages'`));
  return row?.last ?? 0;
}

/** What lacks any of these cannot be stored again, and would keep the others from it. */
export const isWhole = ({ id, chat_id, role, content, created_at }: MessageRow): boolean =>
  [id, chat_id, role, content].every((text) => typeof text === 'string') &&
  typeof created_at === 'number';
