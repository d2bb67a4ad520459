import { router } from 'expo-router';
import { getPrerenderedChatScreenOpener, loadNewestMessagesIntoCache } from './chatPreloading';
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

function showChat(id: string, { isGroup, messageId, from, replacesScreen }: OpenChatOptions): void {
  const params: { id: string; messageId?: string; from?: string } = { id };
  if (messageId) params.messageId = messageId;
  if (from) params.from = from;
  const chat = { pathname: isGroup ? '/chat/group' : '/chat', params } as const;
  if (replacesScreen) {
    // Prepare a new screen for this chat. Otherwise, `replace` could show the chat screen that was
    // rendered in advance, which is still empty.
    router.prefetch(chat);
    router.replace(chat);
    return;
  }
  // Show the chat in the spare screen, which was rendered in advance and therefore opens faster.
  // This screen only supports chats with a single role.
  const showInPrerenderedScreen = isGroup ? undefined : getPrerenderedChatScreenOpener();
  if (showInPrerenderedScreen) showInPrerenderedScreen(params);
  else router.push(chat);
}

/**
 * Opens a chat and marks its messages as read. If the user quickly presses several chats, only the
 * last one opens. Never rejects.
 */
export async function openChat(id: string, options: OpenChatOptions = {}): Promise<void> {
  if (requestedChatId === id) return;
  requestedChatId = id;
  // Load the newest messages first, so that the chat does not open empty. This takes only a moment,
  // so do not check whether the user has left the screen in the meantime.
  if (!options.messageId) await loadNewestMessagesIntoCache(id);
  // If the user has pressed another chat in the meantime, do not open this chat.
  if (requestedChatId !== id) return;
  requestedChatId = undefined;
  consumeUnread(id);
  showChat(id, options);
}
