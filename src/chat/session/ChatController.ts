import { atom } from 'jotai';
import { getSessionSignal } from '@/core/events';
import { atomStore } from '@/core/state';
import type { LocalMessage, QuotedMessage } from '@/model';
import { ChatViewStore } from './ChatViewStore';
import { LoadedChatHistory } from './reading/LoadedChatHistory';
import { clearPreloadedMessages, getPreloadedChatState } from './reading/preloadedMessages';
import { MessageTextsRefusedByModeration } from './MessageTextsRefusedByModeration';
import type { ChatViewState } from './types';

/**
 * One `ChatController` for each screen that shows a chat, in the order in which the screens were
 * opened. Two screens can show the same chat.
 */
const controllersOfOpenScreens = new Set<ChatController>();

/** Returns all open screens of a chat, from the bottom to the top of the navigation stack. */
export const findControllersOfOpenScreens = (chatId: string): ChatController[] =>
  [...controllersOfOpenScreens].filter((chat) => chat.chatId === chatId);

const findControllerOfTopmostScreen = (chatId: string): ChatController | undefined =>
  findControllersOfOpenScreens(chatId).at(-1);

/**
 * Returns a `ChatController` for a chat that may be closed, for example to upload its messages in
 * the background.
 */
export const createChatControllerWithoutScreen = (chatId: string): ChatController =>
  new ChatController(chatId);

export const getOrCreateChatController = (chatId: string): ChatController =>
  findControllerOfTopmostScreen(chatId) ?? createChatControllerWithoutScreen(chatId);

/**
 * The state of a chat on one screen. If several screens show the same chat, each has its own
 * `ChatController`, with its own part of the messages.
 *
 * Only the code that loads messages changes a single screen. All other work, such as an upload, may
 * end after its screen was covered or closed:
 * - To find or read messages, use `findShownMessage` or `topmost`.
 * - To change or remove messages, use `changeAllScreens` or `removeMessages`.
 * - To add a message, use `showNewMessages`.
 */
export class ChatController extends ChatViewStore {
  /**
   * The sign-in session in which the chat was opened. Uploads and other work continue after the
   * chat is closed, but stop when the user signs out.
   */
  readonly session = getSessionSignal();
  readonly history: LoadedChatHistory;
  private isOpen = false;
  private onUncovered?: () => void;

  /** The text in the composer. */
  readonly draft = atom('');
  /** Texts that moderation or the server has refused, and that were put back into the composer. */
  readonly refusedTexts: MessageTextsRefusedByModeration;
  /** The message that the user has chosen to quote in the next message. */
  readonly quote = atom<QuotedMessage | null>(null);

  /**
   * Ids of deleted messages. Used to filter these messages out of pages that were read before the
   * deletion.
   */
  readonly deletedIds = new Set<string>();

  /**
   * The chat opens at its newest messages, and shows them immediately if they are preloaded. With
   * `targetMessageId`, the chat opens at that older message instead.
   */
  constructor(
    readonly chatId: string,
    targetMessageId?: string,
  ) {
    super(targetMessageId ? {} : getPreloadedChatState(chatId));
    this.history = new LoadedChatHistory(this.session, targetMessageId);
    this.refusedTexts = new MessageTextsRefusedByModeration(chatId, this.draft);
  }

  /**
   * Call this when the screen opens. `onUncovered` is called when another screen with the same chat
   * has closed, and this screen is the topmost one again. The list may then lack new messages.
   */
  open(onUncovered?: () => void): void {
    clearPreloadedMessages();
    this.isOpen = true;
    this.onUncovered = onUncovered;
    controllersOfOpenScreens.add(this);
    this.refusedTexts.restore();
  }

  /** Call this when the screen closes. */
  close(): void {
    const wasTopmost = this.topmost === this;
    this.isOpen = false;
    this.history.cancel();
    controllersOfOpenScreens.delete(this);
    if (!this.session.aborted) this.refusedTexts.keep();
    const uncovered = wasTopmost ? findControllerOfTopmostScreen(this.chatId) : undefined;
    if (!uncovered?.isOnScreen()) return;
    uncovered.takeChangesFrom(this);
    uncovered.onUncovered?.();
  }

  /**
   * Returns the `ChatController` of the topmost screen with this chat, or this `ChatController` if
   * the chat is closed.
   */
  get topmost(): ChatController {
    return findControllerOfTopmostScreen(this.chatId) ?? this;
  }

  /** Returns a message from the list of the topmost screen with this chat. */
  findShownMessage(messageId: string): LocalMessage | undefined {
    return this.topmost.getView().messages.find(({ id }) => id === messageId);
  }

  /** Whether the screen of this `ChatController` is open, and the user is still signed in. */
  isOnScreen(): boolean {
    return this.isOpen && !this.session.aborted;
  }

  /** Prevents deleted messages from appearing again, and from being quoted. */
  markAsDeleted(messageIds: Iterable<string>): void {
    for (const id of messageIds) this.deletedIds.add(id);
    atomStore.set(this.quote, (quote) => (quote && this.deletedIds.has(quote.id) ? null : quote));
  }

  /**
   * Changes all open screens of this chat. Also changes this `ChatController` if its screen is
   * closed, because work in the background still reads its messages.
   */
  changeAllScreens(getChanges: (view: ChatViewState) => Partial<ChatViewState>): void {
    this.findAllScreens().forEach((screen) => screen.change(getChanges(screen.getView())));
  }

  /**
   * Removes messages from all screens of this chat, and prevents them from appearing again. Does not
   * delete them from the database.
   */
  removeMessages(messageIds: string[]): void {
    const isKept = (id: string) => !messageIds.includes(id);
    this.findAllScreens().forEach((screen) => screen.markAsDeleted(messageIds));
    this.changeAllScreens(({ messages, unreadMessageIds }) => ({
      messages: messages.filter(({ id }) => isKept(id)),
      unreadMessageIds: unreadMessageIds.filter(isKept),
    }));
  }

  private findAllScreens(): Set<ChatController> {
    return new Set([this, ...findControllersOfOpenScreens(this.chatId)]);
  }

  /** Copies the changes that were made on another screen of the same chat, which has closed. */
  private takeChangesFrom(closed: ChatController): void {
    this.markAsDeleted(closed.deletedIds);
    this.change(mergeMessagesFromClosedScreen(this.getView(), closed.getView(), this.deletedIds));
  }
}

/**
 * Merges the messages of a closed screen into those of the screen below it in the navigation stack,
 * which shows the same chat. Adds only messages in the time range that the remaining screen shows.
 */
function mergeMessagesFromClosedScreen(
  { messages, unreadMessageIds, hasNewer }: ChatViewState,
  closedScreen: ChatViewState,
  deletedIds: ReadonlySet<string>,
): Pick<ChatViewState, 'messages' | 'unreadMessageIds'> {
  // Add only messages from the time range of `messages`, because messages outside this range could
  // leave a gap in the list. The other messages are loaded when the user scrolls there.
  const from = messages[0]?.createdAt ?? Infinity;
  const to = hasNewer ? (messages.at(-1)?.createdAt ?? 0) : Infinity;
  const added = closedScreen.messages.filter(
    ({ createdAt }) => createdAt >= from && createdAt <= to,
  );
  // If a message is in both lists, use the copy from the closed screen, which was on top and may
  // have loaded the message again.
  const byId = new Map([...messages, ...added].map((message) => [message.id, message]));
  const unreadIds = new Set([...unreadMessageIds, ...closedScreen.unreadMessageIds]);
  return {
    messages: [...byId.values()].filter(({ id }) => !deletedIds.has(id)),
    unreadMessageIds: [...unreadIds].filter((id) => !deletedIds.has(id)),
  };
}
