import { atom } from 'jotai';
import type { SetStateAction } from 'react';
import { createChildController, createPerSessionValue, getSessionSignal } from '@/core/events';
import { store } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import type { ServerHistory } from '@/store/sync';
import { sortMessages } from './sortMessages';
import { clearPreloadedPage, getPreloadedView } from './reading/preloadedPage';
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
 * Treats arrays with the same items as equal, so that reading an unchanged list a second time
 * causes no re-render.
 */
const hasSameItems = (a: unknown, b: unknown): boolean =>
  a === b ||
  (Array.isArray(a) &&
    Array.isArray(b) &&
    a.length === b.length &&
    a.every((item, index) => item === b[index]));

/**
 * Texts that failed moderation and were still in the composer when the user left the chat, by chat
 * id and message id. `open` puts these texts back into the composer. They are stored nowhere else.
 */
const getRefusedTextsOfClosedChats = createPerSessionValue(
  () => new Map<string, Map<string, string>>(),
);

/**
 * The open chats, in the order in which they were opened. A chat can be open on two screens, one
 * above the other.
 */
const openChats = new Set<OpenChat>();

/** Returns all open screens of a chat, from the bottom to the top of the navigation stack. */
export const findOpenChats = (chatId: string): OpenChat[] =>
  [...openChats].filter((chat) => chat.chatId === chatId);

/**
 * Returns the topmost open screen of a chat. If the chat is closed, returns a new `OpenChat`
 * without a screen, which can still store and upload messages.
 */
export const getOpenOrClosedChat = (chatId: string): OpenChat =>
  findOpenChats(chatId).at(-1) ?? new OpenChat(chatId);

/**
 * The state of one chat screen, which re-renders after each change. After each `await`, call
 * `getView` again, since the state may have changed.
 */
export class OpenChat {
  private view = INITIAL_VIEW;
  private readonly listeners = new Set<() => void>();
  /**
   * The sign-in session in which the chat was opened. Uploads and other work continue after the
   * chat is closed, but stop when the user signs out.
   */
  readonly session = getSessionSignal();
  private isOpen = false;
  private loadController = new AbortController();
  private historyController = new AbortController();

  /** The text in the composer. Texts that fail moderation are put back here. */
  readonly draft = atom('');
  /** Texts that failed moderation and were put back into the composer, by message id. */
  readonly returnedTexts = new Map<string, string>();
  /** The message that the user's next message quotes. */
  readonly quote = atom<QuotedMessage | null>(null);

  // Fields that are updated by the functions that load messages. Unlike `change`, setting these
  // fields does not re-render the screen.

  /**
   * Id of the newest loaded message if the chat was opened at an old message, such as a search
   * result. `loadNewer` loads the messages after it. Undefined if the list reaches the newest
   * messages.
   */
  newestLoadedId?: string;
  /**
   * Loads this chat's messages from the server. Undefined if the chat has no server conversation.
   */
  history?: ServerHistory;
  /** Id of the server conversation whose messages are shown. */
  shownConversationId?: string;
  /** Whether the user has scrolled back beyond the newest page. */
  hasLoadedOlder = false;
  /**
   * Ids of deleted messages. Used to filter these messages out of pages that were read before the
   * deletion.
   */
  readonly deletedIds = new Set<string>();

  constructor(
    readonly chatId: string,
    /**
     * Id of the message to scroll to when the chat opens. Cleared when the user writes a message.
     */
    public targetId?: string,
  ) {
    if (!targetId) this.view = { ...INITIAL_VIEW, ...getPreloadedView(chatId) };
  }

  readonly getView = (): ChatView => this.view;

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  };

  open(): void {
    clearPreloadedPage();
    this.isOpen = true;
    openChats.add(this);
    this.restoreRefusedTexts();
  }

  /**
   * Puts texts that moderation has refused back into the composer, unless the composer already
   * contains a new text.
   */
  private restoreRefusedTexts(): void {
    const texts = getRefusedTextsOfClosedChats().get(this.chatId);
    getRefusedTextsOfClosedChats().delete(this.chatId);
    if (!texts || store.get(this.draft)) return;
    texts.forEach((text, id) => this.returnedTexts.set(id, text));
    store.set(this.draft, [...texts.values()].join('\n'));
  }

  /**
   * Saves the refused texts that are still in the composer. They are put back there when the chat
   * is next opened.
   */
  private keepRefusedTexts(): void {
    if (this.session.aborted) return;
    let draft = store.get(this.draft);
    const texts = [...this.returnedTexts].filter(([, text]) => {
      const isInDraft = draft.includes(text);
      // Remove the text from this copy of the draft. If two refused texts are equal, the second one
      // must then occur in the draft again.
      draft = draft.replace(text, '');
      return isInDraft;
    });
    if (texts.length > 0) getRefusedTextsOfClosedChats().set(this.chatId, new Map(texts));
  }

  /** Closes this screen. If the same chat is still open on a screen below, returns that screen. */
  close(): OpenChat | undefined {
    const isUppermost = this.latest === this;
    this.isOpen = false;
    this.loadController.abort();
    this.historyController.abort();
    openChats.delete(this);
    this.keepRefusedTexts();
    return isUppermost ? findOpenChats(this.chatId).at(-1) : undefined;
  }

  /**
   * The topmost open screen of this chat. Asynchronous work must update this screen, since the
   * screen that started the work may have closed.
   */
  get latest(): OpenChat {
    return findOpenChats(this.chatId).at(-1) ?? this;
  }

  /** Whether this screen is open and the user is still signed in. */
  isOnScreen(): boolean {
    return this.isOpen && !this.session.aborted;
  }

  /**
   * Cancels the previous load, and returns a signal for the next one. The signal is aborted when
   * another load begins or the chat closes.
   */
  beginLoad(): AbortSignal {
    this.loadController.abort();
    this.loadController = createChildController(this.session);
    if (!this.isOpen) this.loadController.abort();
    return this.loadController.signal;
  }

  /**
   * Cancels the requests of the previous `ServerHistory`, and returns a signal for the next one.
   * The signal is aborted when another `ServerHistory` replaces that one or the chat closes.
   */
  beginHistory(): AbortSignal {
    this.historyController.abort();
    this.historyController = createChildController(this.session);
    return this.historyController.signal;
  }

  /** Changes the state and re-renders the screen, unless all values stay the same. */
  change(changes: Partial<ChatView>): void {
    // Keep the old array if the new array has the same items, so that effects that depend on the
    // array do not run again.
    const changedFields = Object.entries(changes).filter(
      ([name, value]) => !hasSameItems(value, this.view[name as keyof ChatView]),
    );
    if (changedFields.length === 0) return;
    this.view = { ...this.view, ...Object.fromEntries(changedFields) };
    this.listeners.forEach((listener) => listener());
  }

  /** Sets the messages and sorts them like the database, since some messages arrive late. */
  readonly setMessages = (update: SetStateAction<LocalMessage[]>): void => {
    const messages = typeof update === 'function' ? update(this.view.messages) : update;
    this.change({ messages: sortMessages(messages) });
  };
}
