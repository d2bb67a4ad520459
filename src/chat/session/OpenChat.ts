import { atom } from 'jotai';
import type { SetStateAction } from 'react';
import { createChildController, getSessionSignal } from '@/core/events';
import type { LocalMessage, QuotedMessage } from '@/model';
import type { ServerHistory } from '@/store/sync';
import { inOrder } from './inOrder';
import { forgetFirstPage, getFirstView } from './reading/firstPage';
import type { ChatView } from './types';

const START: ChatView = {
  messages: [],
  unreadMessageIds: [],
  heldUpIds: [],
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

/** A list that was read again and found unchanged is not drawn again. */
const isSame = (a: unknown, b: unknown): boolean =>
  a === b ||
  (Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((item, index) => item === b[index]));

/** The chats on screen, in the order of their opening. One may be there twice, above itself. */
const openChats = new Set<OpenChat>();

/** All screens of a chat, from the lowest to the uppermost. */
export const findOpenChats = (chatId: string): OpenChat[] =>
  [...openChats].filter((chat) => chat.chatId === chatId);

/** The chat as it is on screen. A closed one shows nothing, but can store and send. */
export const getChat = (chatId: string): OpenChat =>
  findOpenChats(chatId).at(-1) ?? new OpenChat(chatId);

/**
 * The live state of one open chat. What changes it reads the newest state here, however long it
 * has waited, and the screen follows.
 */
export class OpenChat {
  private view = START;
  private readonly listeners = new Set<() => void>();
  /** What a closed chat started may still be stored and sent, but not after a sign-out. */
  readonly session = getSessionSignal();
  private isOpen = false;
  private load = new AbortController();
  private reading = new AbortController();

  /** What the user is writing. Words that may not be sent come back here. */
  readonly draft = atom('');
  /** The message that the next one is to refer to. */
  readonly quote = atom<QuotedMessage | null>(null);

  /**
   * Set while the list stands at the message that the chat was opened at: the last message that
   * was loaded, from which newer ones are read.
   */
  newestLoadedId?: string;
  /** What is read of the server's messages; absent while the server does not know the chat. */
  history?: ServerHistory;
  /** The server conversation whose messages are shown. */
  appliedCid?: string;
  /** The reader has gone back further than the newest page. */
  hasPagedBack = false;
  /** What was deleted may still be in a page that is being read. */
  readonly deletedIds = new Set<string>();
  /** What has come back to the text field, by the id of its message. */
  readonly returnedWords = new Map<string, string>();

  constructor(
    readonly chatId: string,
    /** The message that the chat is opened at, as long as the user only reads. */
    public targetId?: string,
  ) {
    if (!targetId) this.view = { ...START, ...getFirstView(chatId) };
  }

  readonly getView = (): ChatView => this.view;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  open(): void {
    forgetFirstPage();
    this.isOpen = true;
    openChats.add(this);
  }

  /** Gives the screen of the same chat that lay below this one, and is uncovered now. */
  close(): OpenChat | undefined {
    const isUppermost = this.latest === this;
    this.isOpen = false;
    this.load.abort();
    this.reading.abort();
    openChats.delete(this);
    return isUppermost ? findOpenChats(this.chatId).at(-1) : undefined;
  }

  /** What began in a chat that was left ends in the one that is open by now. */
  get latest(): OpenChat {
    return findOpenChats(this.chatId).at(-1) ?? this;
  }

  /** A screen that was closed may open again. */
  isOnScreen(): boolean {
    return this.isOpen && !this.session.aborted;
  }

  /** Starts a load in place of the one before it. The next load and the closing abort its signal. */
  beginLoad(): AbortSignal {
    this.load.abort();
    this.load = createChildController(this.session);
    if (!this.isOpen) this.load.abort();
    return this.load.signal;
  }

  /** Ends what is read for the former history. The next history and the closing abort the signal. */
  beginHistory(): AbortSignal {
    this.reading.abort();
    this.reading = createChildController(this.session);
    return this.reading.signal;
  }

  change(changes: Partial<ChatView>): void {
    const news = Object.entries(changes).filter(
      ([name, value]) => !isSame(value, this.view[name as keyof ChatView]),
    );
    if (news.length === 0) return;
    this.view = { ...this.view, ...Object.fromEntries(news) };
    this.listeners.forEach((listener) => listener());
  }

  /** What comes late takes the place that it has in the store. */
  readonly setMessages = (update: SetStateAction<LocalMessage[]>): void => {
    const { messages } = this.view;
    this.change({ messages: inOrder(typeof update === 'function' ? update(messages) : update) });
  };
}
