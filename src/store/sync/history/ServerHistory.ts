import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { mergeHistoryRange, type HistoryRange } from '../../messages/completeRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { trackMessageChanges } from '../../messages/recentChanges';
import { DEFAULT_CHAT_PAGE_LIMIT, getChatDetails, getChatMessages } from '../chatMessagesApi';
import type { ServerMessage } from '../serverTypes';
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

interface HistoryOptions {
  /** Aborting this signal stops the work and rejects the requests in flight. */
  signal: AbortSignal;
  /**
   * Whether the chat was opened at an old message, so that only the messages around it are loaded.
   * Such pages are not recorded as complete ranges. Otherwise, opening the chat again would fetch
   * all messages between these pages and the newest messages.
   */
  isAroundOldMessage?: boolean;
}

type ShowPage = (page: HistoryPage) => Promise<void> | void;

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
  private clearMessagesTs?: number;
  /** The work of `fetchShownRange`, while it is running. */
  private runningFetch?: Promise<void>;
  /** Whether the range that the chat shows may have changed since the last check. */
  private shouldCheckShownRange = false;

  constructor(
    readonly chat: ServerChat,
    private readonly options: HistoryOptions,
  ) {}

  /** Returns the time ranges for which this device has all messages of the server, newest first. */
  async getCompleteRanges(): Promise<HistoryRange[]> {
    const { chatId } = this.chat;
    if (!shouldUseDatabase(chatId)) return this.fetchedRanges;
    const storedRanges = await MessageRepository.getCompleteRanges(chatId);
    return this.fetchedRanges.reduce(mergeHistoryRange, storedRanges);
  }

  /**
   * Fetches the time range that the chat shows, page by page, newest first. Also fetches messages
   * that are missing between the newest ones and those on the device. Calls `show` for each page.
   * While this is running, further calls return the same promise, and the range of the chat is
   * checked again at the end.
   */
  fetchShownRange(getShownRange: () => HistoryRange, show: ShowPage): Promise<void> {
    this.shouldCheckShownRange = true;
    this.runningFetch ??= this.fetchMissingPages(getShownRange, show).finally(() => {
      this.runningFetch = undefined;
    });
    return this.runningFetch;
  }

  private async fetchMissingPages(
    getShownRange: () => HistoryRange,
    show: ShowPage,
  ): Promise<void> {
    while (this.shouldCheckShownRange) {
      this.shouldCheckShownRange = false;
      let end = await this.findMissingEnd(getShownRange());
      while (end !== undefined && !this.options.signal.aborted) {
        const page = await this.fetchBefore(end, FOLLOWING_PAGE_LIMIT);
        await show(page);
        end = await this.findMissingEnd(getShownRange());
      }
    }
  }

  /**
   * Finds the next gap to fetch in a time range. Returns the time at which the gap ends, or
   * undefined if the range is complete.
   */
  private async findMissingEnd({ from, to }: HistoryRange): Promise<number | undefined> {
    const fetchedRange = this.fetchedRanges.find((range) => range.from < to && to <= range.to);
    const end = fetchedRange?.from ?? to;
    // Subtract 1, because a page can end between two messages with the same time.
    if (end - 1 > from) return end;
    if (to < Infinity || !shouldUseDatabase(this.chat.chatId)) return undefined;
    // Two ranges mean that messages are missing in between, because an earlier fetch was
    // interrupted.
    const [newestRange, olderRange] = await MessageRepository.getCompleteRanges(this.chat.chatId);
    return olderRange ? newestRange?.from : undefined;
  }

  /**
   * Fetches and stores the page of messages before a time. Pass `Infinity` for the newest page.
   * Rejects if the request fails or the signal is aborted.
   */
  fetchBefore(time: number, limit?: number): Promise<HistoryPage> {
    return trackMessageChanges(async (changedIds) => {
      const isNewest = time === Infinity;
      const [clearMessagesTs, page] = await Promise.all([
        isNewest ? this.fetchClearTime() : this.readClearTime(),
        this.requestPage(time, limit),
      ]);
      if (this.options.signal.aborted) throw new Error('The chat was closed');
      if (isNewest) await this.storeClearTime(clearMessagesTs);

      const messages = page.messages.filter((message) => message.clientMessageTs > clearMessagesTs);
      const hasHiddenMessages = messages.length < page.messages.length;
      const isOldest = !page.hasMore || hasHiddenMessages;
      const from = isOldest ? 0 : getTimeAfter(messages.at(-1));
      const to = isNewest ? Math.max(from, getTimeAfter(messages[0])) : time;
      const range = { from, to };
      const storedPage = await storeServerPage(this.chat, {
        messages,
        completeRange: this.options.isAroundOldMessage ? undefined : range,
        changedIds,
      });
      this.fetchedRanges = mergeHistoryRange(this.fetchedRanges, { from, to: time });
      return { ...storedPage, range, clearMessagesTs, isNewest };
    });
  }

  private async fetchClearTime(): Promise<number> {
    const details = await getChatDetails(this.chat.cid, WITHOUT_ERROR_TOASTS);
    return details.clearMessagesTs ?? 0;
  }

  private async storeClearTime(clearMessagesTs: number): Promise<void> {
    const { chatId } = this.chat;
    this.clearMessagesTs = clearMessagesTs;
    if (!shouldUseDatabase(chatId)) return;
    await MessageRepository.updateSyncMeta(chatId, {
      clearMessagesTs: clearMessagesTs || null,
      lastSyncedAt: Date.now(),
    });
  }

  private async readClearTime(): Promise<number> {
    const { chatId } = this.chat;
    if (this.clearMessagesTs !== undefined) return this.clearMessagesTs;
    if (!shouldUseDatabase(chatId)) return 0;
    const syncMeta = await MessageRepository.getSyncMeta(chatId);
    return syncMeta.clearMessagesTs ?? 0;
  }

  /**
   * Requests the messages before a time. If all messages of the page have the same time, adds the
   * following pages until an older message appears. Otherwise, the next request would return the
   * same page again.
   */
  private async requestPage(
    time: number,
    limit = DEFAULT_CHAT_PAGE_LIMIT,
  ): Promise<{ messages: ServerMessage[]; hasMore: boolean }> {
    const { cid } = this.chat;
    const request = time < Infinity ? { beforeTimestamp: time, limit } : {};
    let page = await getChatMessages(cid, request, WITHOUT_ERROR_TOASTS);
    const { messages } = page;
    while (page.hasMore && page.loadMoreKey && getTimeAfter(messages.at(-1)) >= time) {
      page = await getChatMessages(
        cid,
        { loadMoreKey: page.loadMoreKey, limit },
        WITHOUT_ERROR_TOASTS,
      );
      messages.push(...page.messages);
    }
    return { messages, hasMore: page.hasMore && messages.length > 0 };
  }
}

/**
 * Returns the time right after a message, at which a complete range begins. The message's own time
 * is excluded, because the next page may contain more messages with the same time.
 */
const getTimeAfter = (message: ServerMessage | undefined): number =>
  (message?.clientMessageTs ?? 0) + 1;
