import { QUIETLY } from '@/core/api';
import { shouldUseDatabase } from '../../db/shouldUseDatabase';
import { MessageRepository } from '../../messages/MessageRepository';
import { watchingChanges } from '../../messages/recentChanges';
import { joinStretch, type Stretch } from '../../messages/stretches';
import type { ServerMessage } from '../backendMessage';
import { DEFAULT_CHAT_PAGE_LIMIT, getChatDetails, getChatMessages } from '../chatMessagesApi';
import { takeServerPage, type ServerChat, type TakenPage } from './takeServerPage';

/** A page that was read from the server and is stored. */
export interface HistoryPage extends TakenPage {
  /** All that the server holds of this time is here. When it begins at 0, nothing is older. */
  stretch: Stretch;
  /** What was created up to then is cleared. */
  clearMessagesTs: number;
  isNewest: boolean;
}

interface HistoryOptions {
  /** Ends the reading. */
  signal: AbortSignal;
  /**
   * Only the surroundings of some message are shown. The device does not note that it has them all,
   * or it would one day read whatever lies between them and the newest messages.
   */
  isIsland?: boolean;
}

type ShowPage = (page: HistoryPage) => Promise<void> | void;

/** Nobody looks at the pages that follow the newest one as long as that one is there. */
const FOLLOWING_PAGE_LIMIT = 50;

/** What a chat's open screen has read of the server's history, so that it reads nothing twice. */
export class ServerHistory {
  private read: Stretch[] = [];
  private clearMessagesTs?: number;
  private following?: Promise<void>;
  private isFollowDue = false;

  constructor(
    readonly chat: ServerChat,
    private readonly options: HistoryOptions,
  ) {}

  /** The stretches of which the device has all that the server holds, the newest first. */
  async getComplete(): Promise<Stretch[]> {
    const { chatId } = this.chat;
    if (!shouldUseDatabase(chatId)) return this.read;
    return this.read.reduce(joinStretch, await MessageRepository.getCompleteStretches(chatId));
  }

  /**
   * Reads page after page, the newest first, until the server's state of all that is shown is
   * known, and no gap is left to what the device had before. Each page is shown as it comes.
   */
  follow(getShown: () => Stretch, show: ShowPage): Promise<void> {
    this.isFollowDue = true;
    this.following ??= this.readOn(getShown, show).finally(() => {
      this.following = undefined;
    });
    return this.following;
  }

  private async readOn(getShown: () => Stretch, show: ShowPage): Promise<void> {
    while (this.isFollowDue) {
      this.isFollowDue = false;
      let end = await this.findUnread(getShown());
      while (end !== undefined && !this.options.signal.aborted) {
        await show(await this.readBefore(end, FOLLOWING_PAGE_LIMIT));
        end = await this.findUnread(getShown());
      }
    }
  }

  /** The end of the newest stretch that has yet to be read. */
  private async findUnread({ from, to }: Stretch): Promise<number | undefined> {
    const known = this.read.find((stretch) => stretch.from < to && to <= stretch.to);
    const end = known?.from ?? to;
    // Others of the moment in which a page has ended come with the next one.
    if (end - 1 > from) return end;
    if (to < Infinity || !shouldUseDatabase(this.chat.chatId)) return undefined;
    // An earlier attempt may have stopped on the way to what the device had before.
    const [newest, older] = await MessageRepository.getCompleteStretches(this.chat.chatId);
    return older && newest?.from;
  }

  /** Reads and stores the server's messages before a time; before `Infinity` are the newest ones. */
  readBefore(time: number, limit?: number): Promise<HistoryPage> {
    return watchingChanges(async (changedIds) => {
      const [clearMessagesTs, page] = await Promise.all([
        time < Infinity ? this.readClearTime() : this.fetchClearTime(),
        this.fetchBefore(time, limit),
      ]);
      if (this.options.signal.aborted) throw new Error('The chat was closed');
      if (time === Infinity) await this.noteClearTime(clearMessagesTs);
      const messages = page.messages.filter((one) => one.clientMessageTs > clearMessagesTs);
      const isStart = !page.hasMore || messages.length < page.messages.length;
      const from = isStart ? 0 : timeAfter(messages.at(-1));
      const to = time < Infinity ? time : Math.max(from, timeAfter(messages[0]));
      const stretch = { from, to };
      const taken = await takeServerPage(this.chat, {
        messages,
        stretch: this.options.isIsland ? undefined : stretch,
        changedIds,
      });
      this.read = joinStretch(this.read, { from, to: time });
      return { ...taken, stretch, clearMessagesTs, isNewest: time === Infinity };
    });
  }

  private readonly fetchClearTime = async (): Promise<number> =>
    (await getChatDetails(this.chat.cid, QUIETLY)).clearMessagesTs ?? 0;

  private async noteClearTime(clearMessagesTs: number): Promise<void> {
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
    return (await MessageRepository.getSyncMeta(chatId)).clearMessagesTs ?? 0;
  }

  /** A page that ends in the moment in which it begins leads no further, so the next one is added. */
  private async fetchBefore(
    time: number,
    limit = DEFAULT_CHAT_PAGE_LIMIT,
  ): Promise<{ messages: ServerMessage[]; hasMore: boolean }> {
    const { cid } = this.chat;
    let page = await getChatMessages(
      cid,
      time < Infinity ? { beforeTimestamp: time, limit } : {},
      QUIETLY,
    );
    const { messages } = page;
    while (page.hasMore && page.loadMoreKey && timeAfter(messages.at(-1)) >= time) {
      page = await getChatMessages(cid, { loadMoreKey: page.loadMoreKey, limit }, QUIETLY);
      messages.push(...page.messages);
    }
    return { messages, hasMore: page.hasMore && messages.length > 0 };
  }
}

/** Others of the same moment may be on the next page. */
const timeAfter = (message: ServerMessage | undefined): number =>
  (message?.clientMessageTs ?? 0) + 1;
