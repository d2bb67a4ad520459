import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import {
  addTimeRangeAndMergeOverlaps,
  type MessageTimeRange,
} from '../../messages/downloadedHistoryRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { findGapBetweenStoredRanges, findGapInShownRange } from './historyGaps';

/** The time ranges of an open chat for which this device has all messages of the server. */
export class FullyDownloadedTimeRanges {
  /** The ranges that were fetched since the chat was opened. */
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
   * Returns the time before which messages must be fetched next (`Infinity` for the newest
   * messages), or undefined if none are missing:
   *
   * 1. Messages on the screen are fetched once after each opening of the chat, even if they are
   *    stored, because their stored copies may be outdated.
   * 2. After that, messages are fetched that an earlier, interrupted fetch has left out.
   */
  async findNewestGap(shownRange: MessageTimeRange): Promise<number | undefined> {
    const gapEnd = findGapInShownRange(shownRange, this.fetchedRanges);
    if (gapEnd !== undefined) return gapEnd;
    const showsNewestMessages = shownRange.to === Infinity;
    if (!showsNewestMessages || !shouldUseDatabase(this.chatId)) return undefined;
    // `fetchedRanges` are stored, too, except those around an old message. Ignore these, because the
    // messages between the old and the newest ones are not needed.
    return findGapBetweenStoredRanges(await MessageRepository.getCompleteRanges(this.chatId));
  }
}
