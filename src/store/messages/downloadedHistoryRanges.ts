import { sql } from '../db/sql';
import { runInTransaction, type DatabaseOrTransaction } from './sqlExecutor';

/** A time range in a chat's history, in milliseconds. It includes `from` and excludes `to`. */
export interface MessageTimeRange {
  from: number;
  to: number;
}

/** Adds a range, merges the ranges that overlap or touch, and sorts them, newest first. */
export function addTimeRangeAndMergeOverlaps(
  ranges: readonly MessageTimeRange[],
  added: MessageTimeRange,
): MessageTimeRange[] {
  const isSeparate = ({ from, to }: MessageTimeRange) => to < added.from || from > added.to;
  const touchingRanges = ranges.filter((range) => !isSeparate(range));
  const mergedRange = {
    from: Math.min(added.from, ...touchingRanges.map(({ from }) => from)),
    to: Math.max(added.to, ...touchingRanges.map(({ to }) => to)),
  };
  return [...ranges.filter(isSeparate), mergedRange].sort((a, b) => b.to - a.to);
}

export const findDownloadedRangeAt = (
  ranges: readonly MessageTimeRange[],
  time: number,
): MessageTimeRange | undefined => ranges.find(({ from, to }) => from <= time && time < to);

/**
 * Returns the time ranges for which this device has all messages of a chat, newest range first.
 * Outside these ranges, messages may be missing.
 */
export async function readFullyDownloadedTimeRanges(
  db: DatabaseOrTransaction,
  chatId: string,
): Promise<MessageTimeRange[]> {
  const row = await db.first<{ complete_stretches: string | null }>(
    'SELECT complete_stretches FROM sync_meta WHERE chat_id = ?',
    [chatId],
  );
  return JSON.parse(row?.complete_stretches ?? '[]') as MessageTimeRange[];
}

export const markTimeRangeAsFullyDownloaded = (
  db: DatabaseOrTransaction,
  chatId: string,
  added: MessageTimeRange,
): Promise<void> =>
  // Use a transaction. Otherwise, one of two simultaneous calls could overwrite the range of the
  // other.
  runInTransaction(db, async (transaction) => {
    const knownRanges = await readFullyDownloadedTimeRanges(transaction, chatId);
    const ranges = addTimeRangeAndMergeOverlaps(knownRanges, added);
    const isKnown = JSON.stringify(ranges) === JSON.stringify(knownRanges);
    if (!isKnown) await replaceFullyDownloadedTimeRanges(transaction, chatId, ranges);
  });

export async function replaceFullyDownloadedTimeRanges(
  db: DatabaseOrTransaction,
  chatId: string,
  ranges: readonly MessageTimeRange[],
): Promise<void> {
  const { text, params } = sql`INSERT INTO sync_meta (chat_id, complete_stretches)
    VALUES (${chatId}, ${JSON.stringify(ranges)})
    ON CONFLICT (chat_id) DO UPDATE SET complete_stretches = excluded.complete_stretches`;
  await db.run(text, params);
}
