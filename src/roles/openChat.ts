import { router } from 'expo-router';
import { getSpareScreenOpener, readFirstPageOfChat } from './chatPreloading';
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

/**
 * The id of the chat whose first page is loading before the chat opens. If the user presses another
 * chat in the meantime, that chat's id replaces this one.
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
  // If the user has pressed another chat in the meantime, do not open this chat.
  if (requestedChatId !== id) return;
  requestedChatId = undefined;
  consumeUnread(id);

  const params: { id: string; messageId?: string; from?: string } = { id };
  if (messageId) params.messageId = messageId;
  if (from) params.from = from;
  const showInSpareScreen = isGroup ? undefined : getSpareScreenOpener();
  const chat = { pathname: isGroup ? '/chat/group' : '/chat', params } as const;
  if (replacesScreen) {
    // Prepare a new screen for this chat. Otherwise, `replace` could show the chat screen that was
    // rendered in advance, which is still empty.
    router.prefetch(chat);
    // eslint-disable-next-line house/no-late-steps -- the wait for the first page is imperceptible
    router.replace(chat);
  } else if (showInSpareScreen) {
    showInSpareScreen(params);
  } else {
    // eslint-disable-next-line house/no-late-steps -- the wait for the first page is imperceptible
    router.push(chat);
  }
}
