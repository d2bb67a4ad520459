import { atom } from 'jotai';
import type { SetStateAction } from 'react';
import { createChildController, createPerSession, getSessionSignal } from '@/core/events';
import { store } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import type { ServerHistory } from '@/store/sync';
import { sortMessages } from './sortMessages';
import { clearFirstPage, getInitialView } from './reading/firstPage';
import type { ChatView } from './types';

const INITIAL_VIEW: ChatView = {
  messages: [],
  unreadMessageIds: [],
  stalledIds: [],
  status: 'streamed',
  isInitialLoading: true,
  hasMore: false,
  loadMoreLoading: false,
  loadMoreFailed: false,
  hasNewer: false,
  loadNewerLoading: false,
  syncStatus: 'idle',
  pendingCount: 0,
};

/**
 * Arrays count as the same if they have the same items. So a list that was read again without
 * changes causes no re-render.
 */
const hasSameItems = (a: unknown, b: unknown): boolean =>
  a === b ||
  (Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((item, index) => item === b[index]));

/**
 * Refused texts that stood in the composer when their chat was left: message ids and texts, by chat
 * id. A text may return just as the user leaves, and is no longer stored anywhere else.
 */
const getLeftRefusedTexts = createPerSession(() => new Map<string, Map<string, string>>());

/**
 * The open chats, in the order of their opening. The same chat can be open twice, one screen above
 * the other.
 */
const openChats = new Set<OpenChat>();

/** Returns all open screens of a chat, from the lowest to the uppermost. */
export const findOpenChats = (chatId: string): OpenChat[] =>
  [...openChats].filter((chat) => chat.chatId === chatId);

/**
 * Returns the uppermost open screen of a chat, or a closed chat, which shows nothing but can store
 * and upload messages.
 */
export const getOpenOrClosedChat = (chatId: string): OpenChat =>
  findOpenChats(chatId).at(-1) ?? new OpenChat(chatId);

/**
 * The live state of one open chat. Asynchronous work must read the current state here after each
 * wait. The screen re-renders after each change.
 */
export class OpenChat {
  private view = INITIAL_VIEW;
  private readonly listeners = new Set<() => void>();
  /**
   * The session in which the chat was opened. Work continues after the chat is closed, but not
   * after a sign-out.
   */
  readonly session = getSessionSignal();
  private isOpen = false;
  private loadController = new AbortController();
  private historyController = new AbortController();

  /** The text in the composer. A text that fails moderation returns to it. */
  readonly draft = atom('');
  /** The message that the next one quotes. */
  readonly quote = atom<QuotedMessage | null>(null);

  /**
   * The newest loaded message, if the chat was opened at an old one. `loadNewer` continues from
   * there. Undefined if the list reaches the newest messages.
   */
  newestLoadedId?: string;
  /** The server's messages of this chat. Undefined if the chat has no server conversation. */
  history?: ServerHistory;
  /** Id of the server conversation whose messages are shown. */
  appliedCid?: string;
  /** Whether the user has loaded messages before the newest page. */
  hasLoadedOlder = false;
  /** Ids of deleted messages. They may still be in a page that is being read. */
  readonly deletedIds = new Set<string>();
  /** Texts that have returned to the composer, by message id. */
  readonly returnedTexts = new Map<string, string>();

  constructor(
    readonly chatId: string,
    /** The message at which the chat was opened. Reset when the user writes a message. */
    public targetId?: string,
  ) {
    if (!targetId) this.view = { ...INITIAL_VIEW, ...getInitialView(chatId) };
  }

  readonly getView = (): ChatView => this.view;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  open(): void {
    clearFirstPage();
    this.isOpen = true;
    openChats.add(this);
    this.restoreRefusedTexts();
  }

  private restoreRefusedTexts(): void {
    const texts = getLeftRefusedTexts().get(this.chatId);
    getLeftRefusedTexts().delete(this.chatId);
    if (!texts || store.get(this.draft)) return;
    texts.forEach((text, id) => this.returnedTexts.set(id, text));
    store.set(this.draft, [...texts.values()].join('\n'));
  }

  private keepRefusedTexts(): void {
    if (this.session.aborted) return;
    let draft = store.get(this.draft);
    const texts = [...this.returnedTexts].filter(([, text]) => {
      const isInDraft = draft.includes(text);
      // The same text may have been refused twice, and still stand there only once.
      draft = draft.replace(text, '');
      return isInDraft;
    });
    if (texts.length > 0) getLeftRefusedTexts().set(this.chatId, new Map(texts));
  }

  /** Closes this screen. Returns the screen of the same chat that was below this one, if any. */
  close(): OpenChat | undefined {
    const isUppermost = this.latest === this;
    this.isOpen = false;
    this.loadController.abort();
    this.historyController.abort();
    openChats.delete(this);
    this.keepRefusedTexts();
    return isUppermost ? findOpenChats(this.chatId).at(-1) : undefined;
  }

  /** The uppermost open screen of this chat. Work that began in a closed screen continues there. */
  get latest(): OpenChat {
    return findOpenChats(this.chatId).at(-1) ?? this;
  }

  /** Whether the chat is open. A closed chat may open again. */
  isOnScreen(): boolean {
    return this.isOpen && !this.session.aborted;
  }

  /**
   * Starts a load, and cancels the previous one. The signal is aborted by the next load, or when
   * the chat closes.
   */
  beginLoad(): AbortSignal {
    this.loadController.abort();
    this.loadController = createChildController(this.session);
    if (!this.isOpen) this.loadController.abort();
    return this.loadController.signal;
  }

  /**
   * Cancels requests for the previous history. The signal is aborted by the next history, or when
   * the chat closes.
   */
  beginHistory(): AbortSignal {
    this.historyController.abort();
    this.historyController = createChildController(this.session);
    return this.historyController.signal;
  }

  change(changes: Partial<ChatView>): void {
    const news = Object.entries(changes).filter(
      ([name, value]) => !hasSameItems(value, this.view[name as keyof ChatView]),
    );
    if (news.length === 0) return;
    this.view = { ...this.view, ...Object.fromEntries(news) };
    this.listeners.forEach((listener) => listener());
  }

  /** Sorts the messages in the order of the database, since some arrive late. */
  readonly setMessages = (update: SetStateAction<LocalMessage[]>): void => {
    const { messages } = this.view;
    this.change({
      messages: sortMessages(typeof update === 'function' ? update(messages) : update),
    });
  };
}
