import type { MessageTimeRange } from '../../messages/timeRanges';
import type { ServerChat } from '../serverTypes';
import {
  ChatPageFetcher,
  type ChatHistoryMessagePage,
  type ChatPageFetcherOptions,
} from './ChatPageFetcher';

interface ShownMessageList {
  /** Called before each request, because the range grows when the user scrolls. */
  getShownRange: () => MessageTimeRange;
  show: (page: ChatHistoryMessagePage) => Promise<void> | void;
}

/**
 * The size of all pages after the first page. These pages are larger, because the user can already
 * read the first page while they load.
 */
const LATER_PAGE_SIZE = 50;

/**
 * Fetches the messages of an open chat from the server, and stores them. Fetches each time range
 * only once while the chat is open.
 */
export class ChatHistoryFetcher {
  private readonly pageFetcher: ChatPageFetcher;
  private runningFetch?: Promise<void>;
  /** The message list on the screen. Undefined once all of its messages are fetched. */
  private incompleteList?: ShownMessageList;

  constructor(
    readonly chat: ServerChat,
    private readonly options: ChatPageFetcherOptions,
  ) {
    this.pageFetcher = new ChatPageFetcher(chat, options);
  }

  /**
   * Returns the parts of the chat's history that are complete on this device, as time ranges,
   * newest first.
   */
  getCompleteRanges(): Promise<MessageTimeRange[]> {
    return this.pageFetcher.completeRanges.getAll();
  }

  /**
   * Fetches and stores the page of messages before a time. Rejects if a request fails or the signal
   * is aborted.
   */
  fetchBefore(time: number): Promise<ChatHistoryMessagePage> {
    return this.pageFetcher.fetchBefore(time);
  }

  /**
   * Fetches all messages that are missing from the shown part of the chat, newest first, and calls
   * `show` for each page. If a fetch is already running, it uses the new callbacks after its
   * current page.
   */
  fetchShownRange(
    getShownRange: ShownMessageList['getShownRange'],
    show: ShownMessageList['show'],
  ): Promise<void> {
    this.incompleteList = { getShownRange, show };
    this.runningFetch ??= this.fetchMissingPages();
    return this.runningFetch;
  }

  private async fetchMissingPages(): Promise<void> {
    try {
      while (this.incompleteList) {
        const list = this.incompleteList;
        // Each page becomes a complete range, even if it has no messages, so the loop ends.
        const page = await this.fetchNewestMissingPage(list.getShownRange());
        if (page) {
          await list.show(page);
          continue;
        }
        // `list` needs no more pages. If `fetchShownRange` has set a newer list in the meantime,
        // continue with that one.
        const isLatestList = this.incompleteList === list;
        if (isLatestList) this.incompleteList = undefined;
      }
    } finally {
      this.runningFetch = undefined;
    }
  }

  /** Resolves to undefined if no page needs to be fetched, or if the signal is aborted. */
  private async fetchNewestMissingPage(
    shownRange: MessageTimeRange,
  ): Promise<ChatHistoryMessagePage | undefined> {
    const gap = await this.pageFetcher.completeRanges.findNewestGap(shownRange);
    if (!gap || this.options.signal.aborted) return undefined;
    const areNewestMissing = gap.to === Infinity;
    return areNewestMissing
      ? this.pageFetcher.fetchNewest()
      : this.pageFetcher.fetchBefore(gap.to, LATER_PAGE_SIZE);
  }
}
