import { throwIfAborted } from '@/core/events';
import { runTaskAndCollectChangedMessages } from '../../messages/recentChanges';
import type { MessageTimeRange } from '../../messages/timeRanges';
import { DEFAULT_CHAT_PAGE_LIMIT } from '../chatMessagesApi';
import type { ServerChat } from '../serverTypes';
import { CompleteTimeRanges } from './CompleteTimeRanges';
import { getPageTimeRange } from './historyGaps';
import {
  fetchLastClearingTime,
  readLastClearingTime,
  updateLastClearingTime,
} from './lastClearingTime';
import { fetchMessagesBefore, fetchNewestMessages, type FetchedMessagePage } from './serverPages';
import type { StoredMessagePage } from './storePageInDatabase';
import { storeServerMessagePage } from './storeServerMessagePage';

/** A part of the chat history that was fetched from the server and stored on this device. */
export interface ChatHistoryMessagePage extends StoredMessagePage {
  /**
   * The time range that this page covers without gaps. If the range begins at 0, the chat has no
   * older messages.
   */
  range: MessageTimeRange;
  /** When the user last cleared the chat, or 0. Earlier messages are hidden. */
  clearMessagesTs: number;
  isNewest: boolean;
}

export interface ChatPageFetcherOptions {
  /** Aborted when the chat closes or the user signs out. Requests in flight then reject. */
  signal: AbortSignal;
  /**
   * Whether the chat was opened at an old message. The fetched time ranges are then not recorded in
   * the database, because the app later fetches all messages between two recorded ranges.
   */
  isAroundOldMessage?: boolean;
}

/**
 * Fetches pages of a chat's messages from the server, and stores them. All methods reject if a
 * request fails or the signal is aborted.
 */
export class ChatPageFetcher {
  /** The time ranges that need not be fetched. */
  readonly completeRanges: CompleteTimeRanges;
  /** When the user last cleared the chat, or 0. Undefined until the newest page is fetched. */
  private clearMessagesTs?: number;

  constructor(
    private readonly chat: ServerChat,
    private readonly options: ChatPageFetcherOptions,
  ) {
    this.completeRanges = new CompleteTimeRanges(chat.chatId);
  }

  /** Fetches the newest page, and the time when the user last cleared the chat. */
  fetchNewest(): Promise<ChatHistoryMessagePage> {
    const { chatId, cid } = this.chat;
    return this.fetchAndStore(Infinity, async () => {
      const [serverTime, page] = await Promise.all([
        fetchLastClearingTime(cid),
        fetchNewestMessages(cid),
      ]);
      throwIfAborted(this.options.signal);
      this.clearMessagesTs = await updateLastClearingTime(chatId, serverTime);
      return [page, this.clearMessagesTs];
    });
  }

  fetchBefore(time: number, limit = DEFAULT_CHAT_PAGE_LIMIT): Promise<ChatHistoryMessagePage> {
    const { chatId, cid } = this.chat;
    return this.fetchAndStore(time, () =>
      Promise.all([
        fetchMessagesBefore(cid, time, limit),
        this.clearMessagesTs ?? readLastClearingTime(chatId),
      ]),
    );
  }

  /**
   * Stores the messages that `fetchPage` returns, except those from before the last clearing of the
   * chat. The page ends at `requestedTime`, which is `Infinity` for the newest page.
   */
  private fetchAndStore(
    requestedTime: number,
    fetchPage: () => Promise<[page: FetchedMessagePage, clearMessagesTs: number]>,
  ): Promise<ChatHistoryMessagePage> {
    return runTaskAndCollectChangedMessages(async (changedIds) => {
      const [page, clearMessagesTs] = await fetchPage();
      throwIfAborted(this.options.signal);
      const messages = page.messages.filter((message) => message.clientMessageTs > clearMessagesTs);
      const hasClearedMessages = messages.length < page.messages.length;
      const isOldest = !page.hasMore || page.messages.length === 0 || hasClearedMessages;
      const range = getPageTimeRange(messages, { requestedTime, isOldest });
      const storedPage = await storeServerMessagePage(this.chat, {
        messages,
        completeRange: this.options.isAroundOldMessage ? undefined : range,
        changedIds,
      });
      // The newest page is not fetched again while the chat is open, so its range ends at
      // `Infinity` here. New messages from other devices are fetched when the chat is opened again.
      this.completeRanges.addFetched({ from: range.from, to: requestedTime });
      return { ...storedPage, range, clearMessagesTs, isNewest: requestedTime === Infinity };
    });
  }
}
