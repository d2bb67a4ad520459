import { atom } from 'jotai';
import { createChildController, getSessionSignal } from '@/core/events';
import type { QuotedMessage } from '@/model';
import type { ServerHistory } from '@/store/sync';
import { ChatViewStore } from './ChatViewStore';
import { clearPreloadedPage, getPreloadedView } from './reading/preloadedPage';
import { ReturnedTexts } from './ReturnedTexts';
import type { ChatViewState } from './types';

/**
 * The open chats, in the order in which they were opened. A chat can be open on two screens, one
 * above the other.
 */
const openChats = new Set<OpenChat>();

/** Returns all open screens of a chat, from the bottom to the top of the navigation stack. */
export const findOpenChats = (chatId: string): OpenChat[] =>
  [...openChats].filter((chat) => chat.chatId === chatId);

const findTopmostChat = (chatId: string): OpenChat | undefined => findOpenChats(chatId).at(-1);

/**
 * Returns the topmost open screen of a chat. If the chat is closed, returns a new `OpenChat`
 * without a screen, which can still store and upload messages.
 */
export const getOpenOrClosedChat = (chatId: string): OpenChat =>
  findTopmostChat(chatId) ?? new OpenChat(chatId);

/**
 * Which part of the chat the list shows:
 * - "newest": the newest messages. This is the usual case, and also the case after the user has
 *   written a message.
 * - "opening": the chat was opened at an old message, such as a search result, which is not loaded
 *   yet. If the device does not have that message, the list shows the newest messages instead.
 * - "aroundTarget": the messages around that old message. `loadNewer` loads the messages after
 *   `newestLoadedId`, until the list reaches the newest message.
 */
type ListPosition =
  | { kind: 'newest' }
  | { kind: 'opening'; targetId: string }
  | { kind: 'aroundTarget'; newestLoadedId: string };

/**
 * Which part of the chat's history is loaded. Only the functions in `reading/` change these fields.
 * Their changes do not re-render the screen.
 */
interface LoadedHistory {
  position: ListPosition;
  /** Whether the user has scrolled back beyond the newest page. */
  hasLoadedOlder: boolean;
  /**
   * Loads this chat's messages from the server. Undefined if the chat has no server conversation.
   */
  server?: ServerHistory;
  /**
   * Id of the server conversation whose messages are shown. Undefined until the server's first
   * response.
   */
  conversationId?: string;
}

/**
 * A chat on one screen: what the screen shows (`ChatViewStore`), the content of its composer, and
 * the signals that end its work.
 *
 * The same chat can be open on several screens, each with its own `OpenChat`. Choose which of them
 * to change:
 * - `chat` itself to load messages, since each screen can show another part of the chat.
 * - `chat.latest`, the topmost screen, to show the result of other asynchronous work, such as an
 *   upload. The screen that started the work may be covered or closed by then.
 */
export class OpenChat extends ChatViewStore {
  /**
   * The sign-in session in which the chat was opened. Uploads and other work continue after the
   * chat is closed, but stop when the user signs out.
   */
  readonly session = getSessionSignal();
  private isOpen = false;
  private loadController = new AbortController();
  private historyController = new AbortController();

  /** The text in the composer. */
  readonly draft = atom('');
  /** Texts that moderation or the server has refused, and that were put back into the composer. */
  readonly returnedTexts: ReturnedTexts;
  /** The message that the user's next message quotes. */
  readonly quote = atom<QuotedMessage | null>(null);

  readonly history: LoadedHistory;
  /**
   * Ids of deleted messages. Used to filter these messages out of pages that were read before the
   * deletion.
   */
  readonly deletedIds = new Set<string>();

  constructor(
    readonly chatId: string,
    targetId?: string,
  ) {
    super(targetId ? {} : getPreloadedView(chatId));
    const position: ListPosition = targetId ? { kind: 'opening', targetId } : { kind: 'newest' };
    this.history = { position, hasLoadedOlder: false };
    this.returnedTexts = new ReturnedTexts(chatId, this.draft);
  }

  open(): void {
    clearPreloadedPage();
    this.isOpen = true;
    openChats.add(this);
    this.returnedTexts.restore();
  }

  /** Closes this screen. If the same chat is still open on a screen below, returns that screen. */
  close(): OpenChat | undefined {
    const wasTopmost = this.latest === this;
    this.isOpen = false;
    this.loadController.abort();
    this.historyController.abort();
    openChats.delete(this);
    if (!this.session.aborted) this.returnedTexts.keep();
    return wasTopmost ? findTopmostChat(this.chatId) : undefined;
  }

  /** The topmost open screen of this chat, or this `OpenChat` if the chat is closed. */
  get latest(): OpenChat {
    return findTopmostChat(this.chatId) ?? this;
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
    // Return an aborted signal for a closed chat, since it must not be loaded.
    if (!this.isOpen) this.loadController.abort();
    return this.loadController.signal;
  }

  /**
   * Cancels the requests of the previous `ServerHistory`, and returns a signal for the next one.
   * The signal is aborted when this method is called again or the chat closes.
   */
  beginHistory(): AbortSignal {
    this.historyController.abort();
    this.historyController = createChildController(this.session);
    return this.historyController.signal;
  }

  /**
   * Copies added, changed and deleted messages from another screen of the same chat, which was
   * above this screen and has closed.
   */
  takeChangesFrom(closed: OpenChat): void {
    closed.deletedIds.forEach((id) => this.deletedIds.add(id));
    const { messages, ...changes } = mergeChatViews(
      this.getView(),
      closed.getView(),
      this.deletedIds,
    );
    this.setMessages(messages);
    this.change(changes);
  }
}

/**
 * Merges what two screens of the same chat show. The result covers the same part of the chat as the
 * first screen.
 */
function mergeChatViews(
  { messages, unreadMessageIds, stalledIds, hasNewer }: ChatViewState,
  newer: ChatViewState,
  deletedIds: ReadonlySet<string>,
): Pick<ChatViewState, 'messages' | 'unreadMessageIds' | 'stalledIds'> {
  const joinIds = (ids: string[], others: string[]) =>
    [...new Set([...ids, ...others])].filter((id) => !deletedIds.has(id));
  // Add only messages in the time range that the first screen shows. Other messages are loaded when
  // the user scrolls to them.
  const from = messages[0]?.createdAt ?? Infinity;
  const to = hasNewer ? (messages.at(-1)?.createdAt ?? 0) : Infinity;
  const added = newer.messages.filter(({ createdAt }) => createdAt >= from && createdAt <= to);
  // If both screens have the same message, keep the copy from the screen that was open last.
  const byId = new Map([...messages, ...added].map((message) => [message.id, message]));
  return {
    messages: [...byId.values()].filter(({ id }) => !deletedIds.has(id)),
    unreadMessageIds: joinIds(unreadMessageIds, newer.unreadMessageIds),
    stalledIds: joinIds(stalledIds, newer.stalledIds),
  };
}
