import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';
import { addTimeRange, type MessageTimeRange } from '../../messages/timeRanges';
import { findGapBetweenStoredRanges, findGapInShownRange } from './historyGaps';

/** The time ranges of an open chat for which this device has all messages that the server has. */
export class CompleteTimeRanges {
  /**
   * The ranges that have been fetched since the chat was opened. If a range includes the newest
   * messages, it ends at `Infinity`.
   */
  private fetchedRanges: MessageTimeRange[] = [];

  constructor(private readonly chatId: string) {}

  addFetched(range: MessageTimeRange): void {
    this.fetchedRanges = addTimeRange(this.fetchedRanges, range);
  }

  /** Returns the fetched ranges, and those that were stored when the chat was open before. */
  async getAll(): Promise<MessageTimeRange[]> {
    const storedRanges = await this.readStoredRanges();
    return this.fetchedRanges.reduce((all, range) => addTimeRange(all, range), storedRanges);
  }

  /**
   * Returns the newest time range whose messages must be fetched, or undefined if there is none.
   * Each time the chat is opened, the messages on the screen must be fetched again, because their
   * stored copies may be outdated.
   */
  async findNewestGap(shownRange: MessageTimeRange): Promise<MessageTimeRange | undefined> {
    const gap = findGapInShownRange(shownRange, this.fetchedRanges);
    const showsNewestMessages = shownRange.to === Infinity;
    if (gap || !showsNewestMessages) return gap;
    // Use only the stored ranges. `fetchedRanges` can also contain a range around an old message,
    // and the messages between that range and the newest messages are not needed.
    return findGapBetweenStoredRanges(await this.readStoredRanges());
  }

  private async readStoredRanges(): Promise<MessageTimeRange[]> {
    return shouldUseDatabase(this.chatId) ? MessageRepository.getCompleteRanges(this.chatId) : [];
  }
}
