import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { mergeHistoryRange, type HistoryRange } from '../../messages/completeRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { collectMessageChanges } from '../../messages/recentChanges';
import { DEFAULT_CHAT_PAGE_LIMIT, getChatMessages } from '../chatMessagesApi';
import type { ServerMessage } from '../serverTypes';
import { LastClearTime } from './LastClearTime';
import {
  findGapBetweenStoredRanges,
  findGapInShownRange,
  getPageRange,
  getTimeAfterMessage,
} from './historyGaps';
import { storeServerPage, type ServerChat, type StoredPage } from './storeServerPage';

/** A page of server messages that is stored on this device. */
export interface HistoryPage extends StoredPage {
  /**
   * The time range for which the page has all messages of the server. If it begins at 0, there are
   * no older messages.
   */
  range: HistoryRange;
  /** The time of the chat's last clear. Earlier messages are hidden. */
  clearMessagesTs: number;
  /** Whether this is the newest page of the chat. */
  isNewest: boolean;
}

interface ServerHistoryOptions {
  /** Aborting this signal stops the work and rejects the requests in flight. */
  signal: AbortSignal;
  /**
   * Whether the chat was opened at an old message, so that only the messages around it are loaded.
   * If true, the loaded pages are not recorded as complete ranges. Otherwise, opening the chat
   * again would fetch all messages between these pages and the newest messages.
   */
  isAroundOldMessage?: boolean;
}

interface FetchedPage {
  /** Newest first. */
  messages: ServerMessage[];
  hasMore: boolean;
}

interface StorePageOptions {
  /** The page has the messages from before this time. `Infinity` for the newest page. */
  requestedTime: number;
  clearMessagesTs: number;
  /** Ids of messages that have changed on this device since the page was requested. */
  changedIds: ReadonlySet<string>;
}

/** A page to fetch: the newest messages of the chat, or the messages before a time. */
type PageToFetch = { kind: 'newest' } | { kind: 'before'; time: number };

type PageCallback = (page: HistoryPage) => Promise<void> | void;

/**
 * The size of all pages after the first page. These pages are larger, because the user can already
 * read the first page while they load.
 */
const FOLLOWING_PAGE_LIMIT = 50;

/**
 * Fetches the messages of an open chat from the server, and stores them. Remembers the fetched time
 * ranges, so that each is fetched only once while the chat is open.
 */
export class ServerHistory {
  private fetchedRanges: HistoryRange[] = [];
  private readonly clearTime: LastClearTime;
  private runningFetch?: Promise<void>;
  /** Whether the range that the chat shows may have changed since the last check. */
  private shouldCheckShownRange = false;

  constructor(
    readonly chat: ServerChat,
    private readonly options: ServerHistoryOptions,
  ) {
    this.clearTime = new LastClearTime(chat);
  }

  /** Returns the time ranges for which this device has all messages of the server, newest first. */
  async getCompleteRanges(): Promise<HistoryRange[]> {
    const { chatId } = this.chat;
    if (!shouldUseDatabase(chatId)) return this.fetchedRanges;
    const storedRanges = await MessageRepository.getCompleteRanges(chatId);
    return this.fetchedRanges.reduce(mergeHistoryRange, storedRanges);
  }

  /**
   * Fetches all messages that are missing in the time range that the chat shows, one page after
   * another, newest first. If the chat shows its newest messages, also closes the gap between them
   * and the older messages on this device. Calls `show` for each page.
   *
   * If an earlier call is still running, returns the promise of that call, which then checks the
   * chat's range once more before it ends.
   */
  fetchShownRange(getShownRange: () => HistoryRange, show: PageCallback): Promise<void> {
    this.shouldCheckShownRange = true;
    this.runningFetch ??= this.fetchMissingPages(getShownRange, show).finally(() => {
      this.runningFetch = undefined;
    });
    return this.runningFetch;
  }

  private async fetchMissingPages(
    getShownRange: () => HistoryRange,
    show: PageCallback,
  ): Promise<void> {
    while (this.shouldCheckShownRange) {
      this.shouldCheckShownRange = false;
      let missingPage = await this.findMissingPage(getShownRange());
      while (missingPage && !this.options.signal.aborted) {
        const page = await this.fetchPage(missingPage);
        await show(page);
        missingPage = await this.findMissingPage(getShownRange());
      }
    }
  }

  private fetchPage(target: PageToFetch): Promise<HistoryPage> {
    return target.kind === 'newest'
      ? this.fetchNewest()
      : this.fetchBefore(target.time, FOLLOWING_PAGE_LIMIT);
  }

  /** Returns the page at the end of the newest gap, or null if no messages are missing. */
  private async findMissingPage(shownRange: HistoryRange): Promise<PageToFetch | null> {
    const gapEnd = await this.findGapEnd(shownRange);
    if (gapEnd === undefined) return null;
    return gapEnd === Infinity ? { kind: 'newest' } : { kind: 'before', time: gapEnd };
  }

  /**
   * Finds the newest gap, which is a time range with missing messages, and returns the end of the
   * gap. Returns `Infinity` if the newest messages are missing, or undefined if there is no gap.
   */
  private async findGapEnd(shownRange: HistoryRange): Promise<number | undefined> {
    const { chatId } = this.chat;
    const gapEnd = findGapInShownRange(shownRange, this.fetchedRanges);
    if (gapEnd !== undefined) return gapEnd;
    const showsNewestMessages = shownRange.to === Infinity;
    if (!showsNewestMessages || !shouldUseDatabase(chatId)) return undefined;
    return findGapBetweenStoredRanges(await MessageRepository.getCompleteRanges(chatId));
  }

  /**
   * Fetches and stores the newest page, and the time of the chat's last clear. Rejects if a request
   * fails or the signal is aborted.
   */
  fetchNewest(): Promise<HistoryPage> {
    return collectMessageChanges(async (changedIds) => {
      const [clearMessagesTs, page] = await Promise.all([
        this.clearTime.fetch(),
        getChatMessages(this.chat.cid, {}, WITHOUT_ERROR_TOASTS),
      ]);
      this.throwIfClosed();
      await this.clearTime.store(clearMessagesTs);
      return this.storePage(page, { requestedTime: Infinity, clearMessagesTs, changedIds });
    });
  }

  /**
   * Fetches and stores the page of messages before a time. Rejects if a request fails or the signal
   * is aborted.
   */
  fetchBefore(time: number, limit = DEFAULT_CHAT_PAGE_LIMIT): Promise<HistoryPage> {
    return collectMessageChanges(async (changedIds) => {
      const [clearMessagesTs, page] = await Promise.all([
        this.clearTime.read(),
        this.requestPageBefore(time, limit),
      ]);
      this.throwIfClosed();
      return this.storePage(page, { requestedTime: time, clearMessagesTs, changedIds });
    });
  }

  private throwIfClosed(): void {
    if (this.options.signal.aborted) throw new Error('The chat was closed');
  }

  private async storePage(
    page: FetchedPage,
    { requestedTime, clearMessagesTs, changedIds }: StorePageOptions,
  ): Promise<HistoryPage> {
    const messages = page.messages.filter((message) => message.clientMessageTs > clearMessagesTs);
    const hasHiddenMessages = messages.length < page.messages.length;
    const isOldest = !page.hasMore || page.messages.length === 0 || hasHiddenMessages;
    const range = getPageRange(messages, { requestedTime, isOldest });
    const storedPage = await storeServerPage(this.chat, {
      messages,
      completeRange: this.options.isAroundOldMessage ? undefined : range,
      changedIds,
    });
    // Record the newest page as fetched up to `Infinity`, so that the open chat does not request
    // newer messages. This device writes all newer messages itself, so it already has them.
    const fetchedRange = { from: range.from, to: requestedTime };
    this.fetchedRanges = mergeHistoryRange(this.fetchedRanges, fetchedRange);
    return { ...storedPage, range, clearMessagesTs, isNewest: requestedTime === Infinity };
  }

  /**
   * Requests the messages before a time. If all messages of the page have the same time, also
   * requests the following pages, until one contains an older message. Otherwise, the next request
   * would return the same page again.
   */
  private async requestPageBefore(time: number, limit: number): Promise<FetchedPage> {
    const { cid } = this.chat;
    let page = await getChatMessages(cid, { beforeTimestamp: time, limit }, WITHOUT_ERROR_TOASTS);
    const messages = [...page.messages];
    while (page.hasMore && page.loadMoreKey && getTimeAfterMessage(messages.at(-1)) >= time) {
      page = await getChatMessages(
        cid,
        { loadMoreKey: page.loadMoreKey, limit },
        WITHOUT_ERROR_TOASTS,
      );
      messages.push(...page.messages);
    }
    return { messages, hasMore: page.hasMore };
  }
}
