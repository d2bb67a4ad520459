import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import type { MessageTimeRange } from '../../messages/downloadedHistoryRanges';
import { MessageRepository } from '../../messages/MessageRepository';
import { runTaskAndCollectChangedMessages } from '../../messages/recentChanges';
import { DEFAULT_CHAT_PAGE_LIMIT } from '../chatMessagesApi';
import { getPageTimeRange } from './historyGaps';
import { FullyDownloadedTimeRanges } from './FullyDownloadedTimeRanges';
import {
  fetchLastChatClearingTime,
  fetchMessagesBefore,
  fetchNewestMessages,
  omitMessagesBeforeLastChatClearing,
  type FetchedMessagePage,
} from './serverPages';
import {
  storeServerMessagePage,
  type ServerChat,
  type StoredMessagePage,
} from './storeServerMessagePage';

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

interface ChatHistoryFetcherOptions {
  /** Aborting this signal stops the work and rejects the requests in flight. */
  signal: AbortSignal;
  /**
   * Whether the chat was opened at an old message. If so, the fetched time ranges are not stored in
   * the database. Otherwise, the app would later fetch all messages between the old message and the
   * newest page.
   */
  isAroundOldMessage?: boolean;
}

interface SaveMessagePageOptions {
  /**
   * The page contains only messages from before this time. `Infinity` stands for the newest page.
   */
  requestedTime: number;
  clearMessagesTs: number;
  /** Ids of messages that have changed on this device since the page was requested. */
  changedIds: ReadonlySet<string>;
}

interface ShownMessageList {
  getShownRange: () => MessageTimeRange;
  show: (page: ChatHistoryMessagePage) => Promise<void> | void;
}

/**
 * The size of all pages after the first page. These pages are larger, because the user can already
 * read the first page while they load.
 */
const LATER_PAGE_SIZE = 50;

/**
 * Fetches the messages of an open chat from the server, and stores them. Remembers the fetched time
 * ranges, so that each is fetched only once while the chat is open.
 */
export class ChatHistoryFetcher {
  private readonly ranges: FullyDownloadedTimeRanges;
  /**
   * When the user last cleared the chat. 0 if the chat was never cleared, and undefined until the
   * newest page is fetched.
   */
  private clearMessagesTs?: number;
  private runningFetch?: Promise<void>;
  /** The message list on the screen. Undefined once the list is complete. */
  private incompleteList?: ShownMessageList;

  constructor(
    readonly chat: ServerChat,
    private readonly options: ChatHistoryFetcherOptions,
  ) {
    this.ranges = new FullyDownloadedTimeRanges(chat.chatId);
  }

  /**
   * Returns the parts of the chat's history that are complete on this device, as time ranges,
   * newest first.
   */
  getFullyDownloadedHistoryRanges(): Promise<MessageTimeRange[]> {
    return this.ranges.getComplete();
  }

  /**
   * Fetches all messages that are missing in the shown part of the chat, newest first, and calls
   * `show` for each page. If a fetch is already running, that fetch also handles this call.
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
        const gapEnd = await this.ranges.findNewestGap(list.getShownRange());
        if (this.options.signal.aborted) return;
        if (gapEnd !== undefined) {
          // Each page makes the gap smaller, so the loop ends.
          const page = await this.fetchPageBefore(gapEnd);
          await list.show(page);
        } else if (this.incompleteList === list) {
          // The list is complete, and `fetchShownRange` has not set a newer list in the meantime.
          this.incompleteList = undefined;
        }
      }
    } finally {
      this.runningFetch = undefined;
    }
  }

  private fetchPageBefore(gapEnd: number): Promise<ChatHistoryMessagePage> {
    const areNewestMissing = gapEnd === Infinity;
    return areNewestMissing ? this.fetchNewest() : this.fetchBefore(gapEnd, LATER_PAGE_SIZE);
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
      this.throwIfClosed();
      const clearMessagesTs = await updateLastChatClearingTime(chatId, serverTime);
      this.throwIfClosed();
      this.clearMessagesTs = clearMessagesTs;
      return this.storePage(page, { requestedTime: Infinity, clearMessagesTs, changedIds });
    });
  }

  /**
   * Fetches and stores the page of messages before a time. Rejects if a request fails or the signal
   * is aborted.
   */
  fetchBefore(time: number, limit = DEFAULT_CHAT_PAGE_LIMIT): Promise<ChatHistoryMessagePage> {
    return runTaskAndCollectChangedMessages(async (changedIds) => {
      const [clearMessagesTs, page] = await Promise.all([
        this.clearMessagesTs ?? readLastChatClearingTime(this.chat.chatId),
        fetchMessagesBefore(this.chat.cid, time, limit),
      ]);
      this.throwIfClosed();
      return this.storePage(page, { requestedTime: time, clearMessagesTs, changedIds });
    });
  }

  private throwIfClosed(): void {
    if (this.options.signal.aborted) throw new Error('The chat was closed');
  }

  private async storePage(
    page: FetchedMessagePage,
    { requestedTime, clearMessagesTs, changedIds }: SaveMessagePageOptions,
  ): Promise<ChatHistoryMessagePage> {
    const { messages, isOldest } = omitMessagesBeforeLastChatClearing(page, clearMessagesTs);
    const range = getPageTimeRange(messages, { requestedTime, isOldest });
    const storedPage = await storeServerMessagePage(this.chat, {
      messages,
      completeRange: this.options.isAroundOldMessage ? undefined : range,
      changedIds,
    });
    // For the newest page, `requestedTime` is `Infinity`, so the fetched range also includes all
    // messages that are written later. They need not be fetched while the chat is open: this device
    // already has its own messages, and messages from other devices are fetched when the chat is
    // opened again.
    this.ranges.addFetched({ from: range.from, to: requestedTime });
    return { ...storedPage, range, clearMessagesTs, isNewest: requestedTime === Infinity };
  }
}

/**
 * Stores and returns `serverTime`, the time at which the user last cleared the chat according to
 * the server. If the server has no such time (0), returns the time that is stored on this device.
 * Also updates the chat's last sync time. While the database is not ready, only returns
 * `serverTime`, even if it is 0.
 */
async function updateLastChatClearingTime(chatId: string, serverTime: number): Promise<number> {
  if (!shouldUseDatabase(chatId)) return serverTime;
  const lastSyncedAt = Date.now();
  if (serverTime > 0) {
    await MessageRepository.updateSyncMeta(chatId, { clearMessagesTs: serverTime, lastSyncedAt });
    return serverTime;
  }
  await MessageRepository.updateSyncMeta(chatId, { lastSyncedAt });
  return readLastChatClearingTime(chatId);
}

/** Resolves to the stored time at which the user last cleared the chat, or to 0. */
async function readLastChatClearingTime(chatId: string): Promise<number> {
  if (!shouldUseDatabase(chatId)) return 0;
  const syncMeta = await MessageRepository.getSyncMeta(chatId);
  return syncMeta.clearMessagesTs ?? 0;
}
