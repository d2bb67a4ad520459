import { sql } from '../db/sql';
import {
  readFullyDownloadedTimeRanges,
  replaceFullyDownloadedTimeRanges,
} from './downloadedHistoryRanges';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';
import { runSqlStatement } from './queries';

/*
 * Deletes messages only from this device, to free space. The server's copies can be fetched again.
 * So the time ranges of these messages no longer count as complete on this device.
 */

/** Deletes all messages of a chat from this device, but keeps the chat's sync record. */
export const deleteAllByChatId = (db: DatabaseOrTransaction, chatId: string): Promise<void> =>
  runInTransaction(db, async (transaction) => {
    await runSqlStatement(transaction, sql`DELETE FROM messages WHERE chat_id = ${chatId}`);
    await replaceFullyDownloadedTimeRanges(transaction, chatId, []);
  });

/** Deletes all messages of a chat that are older than `time`, but only on this device. */
export const deleteOlderThan = (
  db: DatabaseOrTransaction,
  chatId: string,
  time: number,
): Promise<void> =>
  runInTransaction(db, async (transaction) => {
    await runSqlStatement(
      transaction,
      sql`DELETE FROM messages WHERE chat_id = ${chatId} AND created_at < ${time}`,
    );
    const ranges = await readFullyDownloadedTimeRanges(transaction, chatId);
    const remainingRanges = ranges
      .map(({ from, to }) => ({ from: Math.max(from, time), to }))
      .filter(({ from, to }) => from < to);
    await replaceFullyDownloadedTimeRanges(transaction, chatId, remainingRanges);
  });
