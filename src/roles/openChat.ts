import { router } from 'expo-router';
import { getGroupById } from '@/core/state';
import { consumeUnread } from './unread/unreadCounts';

export interface OpenChatOptions {
  isGroup?: boolean;
  /**
   * The id of the message at which the chat opens. By default, the chat opens at the newest
   * message.
   */
  messageId?: string;
  /**
   * The screen from which the chat is opened. Only needed if the chat's back button behaves
   * differently for this screen.
   */
  from?: string;
  /** Whether the chat replaces the current screen, so that the back button skips that screen. */
  replacesScreen?: boolean;
}

/** Loads a chat's newest messages. Must never reject, because `openChat` waits for the promise. */
type FirstPageReader = (chatId: string) => Promise<void>;

/** Set once at the start of the app. Undefined in tests, so chats then open without waiting. */
let readFirstPage: FirstPageReader | undefined;

/**
 * Registers the function that loads a chat's newest messages. This file cannot import that
 * function, because the code of the chats loads later.
 */
export function setFirstPageReader(read: FirstPageReader): void {
  readFirstPage = read;
}

/**
 * Loads the newest messages of a role's or a group's chat. The messages of a group are stored under
 * its `cid`.
 */
const readFirstPageOfChat = (id: string): Promise<void> | undefined =>
  readFirstPage?.(getGroupById(id)?.cid || id);

type SpareScreenOpener = (params: Record<string, string>) => void;

/**
 * Opens a chat in a screen that was rendered in advance. Set only while the list of chats has
 * focus.
 */
let showChatInSpareScreen: SpareScreenOpener | undefined;

/**
 * Registers a chat screen that was rendered in advance. The next chat opens in this screen, which
 * is faster. Returns a function that unregisters the screen.
 */
export function registerSpareChatScreen(show: SpareScreenOpener): () => void {
  showChatInSpareScreen = show;
  return () => {
    showChatInSpareScreen = undefined;
  };
}

/**
 * Loads a chat's newest messages in advance, before the user opens the chat. Failures do not
 * matter, because the chat loads them again.
 */
export const preloadChat = (id: string): void => void readFirstPageOfChat(id);

/**
 * The id of the chat that is being opened. Set while the chat's first page loads. If the user
 * presses another chat in the meantime, the other chat's id replaces this one.
 */
let requestedChatId: string | undefined;

/**
 * Opens a chat and marks its messages as read. Does nothing if the chat is already being opened, or
 * if the user presses another chat before the first page is loaded. Never rejects.
 */
export async function openChat(
  id: string,
  { isGroup, messageId, from, replacesScreen }: OpenChatOptions = {},
): Promise<void> {
  if (requestedChatId === id) return;
  requestedChatId = id;
  if (!messageId) await readFirstPageOfChat(id);
  // If the user has pressed another chat in the meantime, do not open this one.
  if (requestedChatId !== id) return;
  requestedChatId = undefined;
  consumeUnread(id);

  const params: { id: string; messageId?: string; from?: string } = { id };
  if (messageId) params.messageId = messageId;
  if (from) params.from = from;
  const chat = { pathname: isGroup ? '/chat/group' : '/chat', params } as const;
  if (replacesScreen) {
    // Prepare a new screen for this chat. Otherwise, `replace` could show the chat screen that was
    // rendered in advance, which is still empty.
    router.prefetch(chat);
    // eslint-disable-next-line house/no-late-steps -- the wait for the first page is imperceptible
    router.replace(chat);
  } else if (showChatInSpareScreen && !isGroup) {
    showChatInSpareScreen(params);
  } else {
    // eslint-disable-next-line house/no-late-steps -- the wait for the first page is imperceptible
    router.push(chat);
  }
}
