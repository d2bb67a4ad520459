import { throwIfAborted } from '@/core/events';
import type { MessageTimeRange } from '../../messages/downloadedHistoryRanges';
import { runTaskAndCollectChangedMessages } from '../../messages/recentChanges';
import { DEFAULT_CHAT_PAGE_LIMIT } from '../chatMessagesApi';
import { FullyDownloadedTimeRanges } from './FullyDownloadedTimeRanges';
import { getPageTimeRange } from './historyGaps';
import { readLastClearingTime, updateLastClearingTime } from './lastClearingTime';
import {
  fetchLastChatClearingTime,
  fetchMessagesBefore,
  fetchNewestMessages,
  omitMessagesBeforeLastChatClearing,
  type FetchedMessagePage,
} from './serverPages';
import type { StoredMessagePage } from './storePageInDatabase';
import { storeServerMessagePage, type ServerChat } from './storeServerMessagePage';

/** A part of the chat history that was fetched from the server and stored on this device. */
export interface ChatHistoryMessagePage extends StoredMessagePage {
  /**
   * The time range that this page covers without gaps. If the range begins at 0, the chat has no
   * older messages.
   */
  range: MessageTimeRange;
  /** When the user last cleared the chat. Earlier messages are hidden. */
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

/** Fetches pages of a chat's messages from the server, and stores them. */
export class ChatPageFetcher {
  /** The time ranges that were already fetched. */
  readonly ranges: FullyDownloadedTimeRanges;
  /**
   * When the user last cleared the chat. 0 if the chat was never cleared, and undefined until the
   * newest page is fetched.
   */
  private clearMessagesTs?: number;

  constructor(
    private readonly chat: ServerChat,
    private readonly options: ChatPageFetcherOptions,
  ) {
    this.ranges = new FullyDownloadedTimeRanges(chat.chatId);
  }

  /**
   * Fetches and stores the newest page, and the time when the user last cleared the chat. Rejects
   * if a request fails or the signal is aborted.
   */
  fetchNewest(): Promise<ChatHistoryMessagePage> {
    return runTaskAndCollectChangedMessages(async (changedIds) => {
      const { chatId, cid } = this.chat;
      const [serverTime, page] = await Promise.all([
        fetchLastChatClearingTime(cid),
        fetchNewestMessages(cid),
      ]);
      throwIfAborted(this.options.signal);
      this.clearMessagesTs = await updateLastClearingTime(chatId, serverTime);
      throwIfAborted(this.options.signal);
      return this.storePage(page, Infinity, this.clearMessagesTs, changedIds);
    });
  }

  /**
   * Fetches and stores the page of messages before a time. Rejects if a request fails or the signal
   * is aborted.
   */
  fetchBefore(time: number, limit = DEFAULT_CHAT_PAGE_LIMIT): Promise<ChatHistoryMessagePage> {
    return runTaskAndCollectChangedMessages(async (changedIds) => {
      const [clearMessagesTs, page] = await Promise.all([
        this.clearMessagesTs ?? readLastClearingTime(this.chat.chatId),
        fetchMessagesBefore(this.chat.cid, time, limit),
      ]);
      throwIfAborted(this.options.signal);
      return this.storePage(page, time, clearMessagesTs, changedIds);
    });
  }

  /**
   * Stores a page of messages from before `requestedTime`, which is `Infinity` for the newest page.
   * `changedIds` are the ids of messages that have changed on this device since the request.
   */
  private async storePage(
    page: FetchedMessagePage,
    requestedTime: number,
    clearMessagesTs: number,
    changedIds: ReadonlySet<string>,
  ): Promise<ChatHistoryMessagePage> {
    const { messages, isOldest } = omitMessagesBeforeLastChatClearing(page, clearMessagesTs);
    const range = getPageTimeRange(messages, { requestedTime, isOldest });
    const storedPage = await storeServerMessagePage(this.chat, {
      messages,
      completeRange: this.options.isAroundOldMessage ? undefined : range,
      changedIds,
    });
    // For the newest page, `requestedTime` is `Infinity`, so that the page is not fetched again
    // while the chat is open. New messages from other devices are fetched when the chat is opened
    // again.
    this.ranges.addFetched({ from: range.from, to: requestedTime });
    return { ...storedPage, range, clearMessagesTs, isNewest: requestedTime === Infinity };
  }
}
