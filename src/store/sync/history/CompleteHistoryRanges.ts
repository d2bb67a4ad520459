import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { addHistoryRange, type HistoryRange } from '../../messages/completeRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { findGapBetweenStoredRanges, findGapInShownRange } from './historyGaps';

/** The time ranges of an open chat for which this device has all messages of the server. */
export class CompleteHistoryRanges {
  /** The ranges that were fetched since the chat was opened. */
  private fetchedRanges: HistoryRange[] = [];

  constructor(private readonly chatId: string) {}

  /** Records that all messages of a range were fetched. The newest range ends at `Infinity`. */
  addFetched(range: HistoryRange): void {
    this.fetchedRanges = addHistoryRange(this.fetchedRanges, range);
  }

  /** Returns the ranges, newest first. Includes those that were stored before the chat was opened. */
  async getComplete(): Promise<HistoryRange[]> {
    if (!shouldUseDatabase(this.chatId)) return this.fetchedRanges;
    const storedRanges = await MessageRepository.getCompleteRanges(this.chatId);
    return this.fetchedRanges.reduce(addHistoryRange, storedRanges);
  }

  /**
   * Finds the newest gap, which is a time range whose messages must still be fetched, and returns the
   * end of the gap. Returns `Infinity` if the newest messages are missing, or undefined if there is no
   * gap.
   *
   * Searches the range that the chat shows. The messages there are fetched again each time the chat is
   * opened, because they may have changed on the server. If the chat shows its newest messages, also
   * finds the gap between them and the older messages on this device.
   */
  async findNewestGap(shownRange: HistoryRange): Promise<number | undefined> {
    const gapEnd = findGapInShownRange(shownRange, this.fetchedRanges);
    if (gapEnd !== undefined) return gapEnd;
    const showsNewestMessages = shownRange.to === Infinity;
    if (!showsNewestMessages || !shouldUseDatabase(this.chatId)) return undefined;
    return findGapBetweenStoredRanges(await MessageRepository.getCompleteRanges(this.chatId));
  }
}
