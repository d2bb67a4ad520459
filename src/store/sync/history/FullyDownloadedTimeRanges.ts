import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import {
  addTimeRangeAndMergeOverlaps,
  type MessageTimeRange,
} from '../../messages/downloadedHistoryRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { findGapBetweenStoredRanges, findGapInShownRange } from './historyGaps';

/** The time ranges of an open chat for which this device has all messages that the server has. */
export class FullyDownloadedTimeRanges {
  /** The ranges that have been fetched since the chat was opened. */
  private fetchedRanges: MessageTimeRange[] = [];

  constructor(private readonly chatId: string) {}

  /**
   * Records that all messages of a time range were fetched. For the newest messages of the chat,
   * `range.to` is `Infinity`.
   */
  addFetched(range: MessageTimeRange): void {
    this.fetchedRanges = addTimeRangeAndMergeOverlaps(this.fetchedRanges, range);
  }

  /** Returns the time ranges for which this device has all messages, newest first. */
  async getComplete(): Promise<MessageTimeRange[]> {
    if (!shouldUseDatabase(this.chatId)) return this.fetchedRanges;
    const storedRanges = await MessageRepository.getCompleteRanges(this.chatId);
    return this.fetchedRanges.reduce(addTimeRangeAndMergeOverlaps, storedRanges);
  }

  /**
   * Returns the end of the newest time range to fetch: `Infinity` for the newest messages. Each
   * time the chat is opened, the messages on the screen must be fetched again, because their stored
   * copies may be outdated.
   */
  async findNewestGap(shownRange: MessageTimeRange): Promise<number | undefined> {
    const gapEnd = findGapInShownRange(shownRange, this.fetchedRanges);
    if (gapEnd !== undefined) return gapEnd;
    const showsNewestMessages = shownRange.to === Infinity;
    if (!showsNewestMessages || !shouldUseDatabase(this.chatId)) return undefined;
    // Use only the stored ranges. `fetchedRanges` can also contain a range around an old message,
    // and the messages between that range and the newest messages are not needed.
    return findGapBetweenStoredRanges(await MessageRepository.getCompleteRanges(this.chatId));
  }
}
