import type { MessageTimeRange } from '../../messages/downloadedHistoryRanges';
import {
  ChatPageFetcher,
  type ChatHistoryMessagePage,
  type ChatPageFetcherOptions,
} from './ChatPageFetcher';
import type { ServerChat } from './storeServerMessagePage';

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
  private readonly pages: ChatPageFetcher;
  private runningFetch?: Promise<void>;
  /** The message list on the screen. Undefined once all of its messages are fetched. */
  private incompleteList?: ShownMessageList;

  constructor(
    readonly chat: ServerChat,
    private readonly options: ChatPageFetcherOptions,
  ) {
    this.pages = new ChatPageFetcher(chat, options);
  }

  /**
   * Returns the parts of the chat's history that are complete on this device, as time ranges,
   * newest first.
   */
  getFullyDownloadedHistoryRanges(): Promise<MessageTimeRange[]> {
    return this.pages.ranges.getComplete();
  }

  /**
   * Fetches and stores the page of messages before a time. Rejects if a request fails or the signal
   * is aborted.
   */
  fetchBefore(time: number): Promise<ChatHistoryMessagePage> {
    return this.pages.fetchBefore(time);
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
    const gapEnd = await this.pages.ranges.findNewestGap(shownRange);
    if (gapEnd === undefined || this.options.signal.aborted) return undefined;
    const areNewestMissing = gapEnd === Infinity;
    return areNewestMissing
      ? this.pages.fetchNewest()
      : this.pages.fetchBefore(gapEnd, LATER_PAGE_SIZE);
  }
}
