import { sql } from '../db/sql';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';
import { addTimeRange, type MessageTimeRange } from './timeRanges';

/*
 * Records which parts of a chat's history are complete on this device, and deletes other parts to
 * free space. The server keeps its copies of these messages, so they can be fetched again.
 */

/**
 * Returns the time ranges for which this device has all messages of a chat, newest range first.
 * Outside these ranges, messages may be missing.
 */
export async function getCompleteRanges(
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<MessageTimeRange[]> {
  const row = await db.first<{ complete_stretches: string | null }>(
    sql`SELECT complete_stretches FROM sync_meta WHERE chat_id = ${chatId}`,
  );
  return JSON.parse(row?.complete_stretches ?? '[]') as MessageTimeRange[];
}

export const addCompleteRange = (
  db: DatabaseOrTransaction,
  chatId: string,
  added: MessageTimeRange,
): Promise<void> =>
  // Use a transaction. Otherwise, one of two simultaneous calls could overwrite the range of the
  // other.
  runInTransaction(db, async (transaction) => {
    const knownRanges = await getCompleteRanges(transaction, chatId);
    const ranges = addTimeRange(knownRanges, added);
    const isKnown = JSON.stringify(ranges) === JSON.stringify(knownRanges);
    if (!isKnown) await storeCompleteRanges(transaction, chatId, ranges);
  });

/** Deletes all messages of a chat from this device, but keeps the chat's sync record. */
export const deleteAllByChatId = (db: DatabaseOrTransaction, chatId: string): Promise<void> =>
  runInTransaction(db, async (transaction) => {
    await transaction.run(sql`DELETE FROM messages WHERE chat_id = ${chatId}`);
    await storeCompleteRanges(transaction, chatId, []);
  });

/** Deletes all messages of a chat that are older than `time`, but only on this device. */
export const deleteOlderThan = (
  db: DatabaseOrTransaction,
  chatId: string,
  time: number,
): Promise<void> =>
  runInTransaction(db, async (transaction) => {
    await transaction.run(
      sql`DELETE FROM messages WHERE chat_id = ${chatId} AND created_at < ${time}`,
    );
    const ranges = await getCompleteRanges(transaction, chatId);
    const remainingRanges = ranges
      .map(({ from, to }) => ({ from: Math.max(from, time), to }))
      .filter(({ from, to }) => from < to);
    await storeCompleteRanges(transaction, chatId, remainingRanges);
  });

const storeCompleteRanges = (
  db: DatabaseOrTransaction,
  chatId: string,
  ranges: readonly MessageTimeRange[],
): Promise<void> =>
  db.run(sql`INSERT INTO sync_meta (chat_id, complete_stretches)
    VALUES (${chatId}, ${JSON.stringify(ranges)})
    ON CONFLICT (chat_id) DO UPDATE SET complete_stretches = excluded.complete_stretches`);
