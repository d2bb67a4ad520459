import { sql } from '../db/sql';
import { getFullyDownloadedHistoryRanges, setFullyDownloadedHistoryRanges } from './completeRanges';
import { runInTransaction, type SqlExecutor } from './sqlExecutor';
import { runStatement } from './queries';

/*
 * Deletes messages only from this device, to free space. The server's copies can be fetched again.
 * So the time ranges of these messages no longer count as complete on this device.
 */

/** Deletes all messages of a chat from this device, but keeps the chat's sync record. */
export const deleteAllByChatId = (db: SqlExecutor, chatId: string): Promise<void> =>
  runInTransaction(db, async (connection) => {
    await runStatement(connection, sql`DELETE FROM messages WHERE chat_id = ${chatId}`);
    await setFullyDownloadedHistoryRanges(connection, chatId, []);
  });

/** Deletes all messages of a chat that are older than `time`, but only on this device. */
export const deleteOlderThan = (db: SqlExecutor, chatId: string, time: number): Promise<void> =>
  runInTransaction(db, async (connection) => {
    await runStatement(
      connection,
      sql`DELETE FROM messages WHERE chat_id = ${chatId} AND created_at < ${time}`,
    );
    const ranges = await getFullyDownloadedHistoryRanges(connection, chatId);
    const remainingRanges = ranges
      .map(({ from, to }) => ({ from: Math.max(from, time), to }))
      .filter(({ from, to }) => from < to);
    await setFullyDownloadedHistoryRanges(connection, chatId, remainingRanges);
  });
