import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { addRange, type HistoryRange } from '../../messages/completeRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { trackChanges } from '../../messages/recentChanges';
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
  /** Stops fetching. Running requests then reject. */
  signal: AbortSignal;
  /**
   * Whether the chat was opened at an old message, so that only its surroundings are loaded. These
   * pages are not recorded as complete. Otherwise, all messages between them and the newest ones
   * would be fetched when the chat is opened the next time.
   */
  isAroundOldMessage?: boolean;
}

type ShowPage = (page: HistoryPage) => Promise<void> | void;

/** Larger than the first page, because the user can already read that one. */
const FOLLOWING_PAGE_LIMIT = 50;

/**
 * Fetches the server's messages for a chat that is open, and stores them. Remembers which time ranges
 * are fetched, to avoid fetching them again while the chat is open.
 */
export class ServerHistory {
  private fetchedRanges: HistoryRange[] = [];
  private clearMessagesTs?: number;
  private following?: Promise<void>;
  private isFollowRequested = false;

  constructor(
    readonly chat: ServerChat,
    private readonly options: HistoryOptions,
  ) {}

  /** Returns the time ranges for which this device has all messages of the server, newest first. */
  async getCompleteRanges(): Promise<HistoryRange[]> {
    const { chatId } = this.chat;
    if (!shouldUseDatabase(chatId)) return this.fetchedRanges;
    const storedRanges = await MessageRepository.getCompleteRanges(chatId);
    return this.fetchedRanges.reduce(addRange, storedRanges);
  }

  /**
   * Fetches the time range that the chat shows, page by page, newest first. Also closes the gap
   * between the newest messages and those that were on the device before. Calls `show` for each page.
   * A call during a running one shares its promise, and makes it check the shown range again.
   */
  fetchShownRange(getShownRange: () => HistoryRange, show: ShowPage): Promise<void> {
    this.isFollowRequested = true;
    this.following ??= this.fetchMissingPages(getShownRange, show).finally(() => {
      this.following = undefined;
    });
    return this.following;
  }

  private async fetchMissingPages(
    getShownRange: () => HistoryRange,
    show: ShowPage,
  ): Promise<void> {
    while (this.isFollowRequested) {
      this.isFollowRequested = false;
      let end = await this.findMissingEnd(getShownRange());
      while (end !== undefined && !this.options.signal.aborted) {
        const page = await this.fetchBefore(end, FOLLOWING_PAGE_LIMIT);
        await show(page);
        end = await this.findMissingEnd(getShownRange());
      }
    }
  }

  /** Returns the time before which the next page must be fetched, or undefined if none is missing. */
  private async findMissingEnd({ from, to }: HistoryRange): Promise<number | undefined> {
    const fetchedRange = this.fetchedRanges.find((range) => range.from < to && to <= range.to);
    const end = fetchedRange?.from ?? to;
    // The subtraction allows for pages that end between messages of the same time.
    if (end - 1 > from) return end;
    if (to < Infinity || !shouldUseDatabase(this.chat.chatId)) return undefined;
    // Two ranges mean that an earlier attempt stopped before it reached the older messages.
    const [newestRange, olderRange] = await MessageRepository.getCompleteRanges(this.chat.chatId);
    return olderRange ? newestRange?.from : undefined;
  }

  /**
   * Fetches and stores the page of messages before a time. `Infinity` stands for the newest page.
   * Rejects if the request fails or the signal is aborted.
   */
  fetchBefore(time: number, limit?: number): Promise<HistoryPage> {
    return trackChanges(async (changedIds) => {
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
      this.fetchedRanges = addRange(this.fetchedRanges, { from, to: time });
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
   * Requests the messages before a time. If all messages of the page have the same time, the next
   * request would return them again. So the following page is added until an older message appears.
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
 * Returns the time right after a message. Ranges begin there, because the next page may have more
 * messages of the same time.
 */
const getTimeAfter = (message: ServerMessage | undefined): number =>
  (message?.clientMessageTs ?? 0) + 1;
