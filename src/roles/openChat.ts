import { router } from 'expo-router';
import { getGroupById } from '@/core/state';
import { preloadChat } from './chatPreloading';
import { getPrerenderedChatScreenOpener } from './prerenderedChatScreen';
import { consumeUnread } from './unread/unreadCounts';

interface OpenChatOptions {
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

function showChat(id: string, { messageId, from, replacesScreen }: OpenChatOptions): void {
  const isGroup = getGroupById(id) !== undefined;
  const params: { id: string; messageId?: string; from?: string } = { id };
  if (messageId) params.messageId = messageId;
  if (from) params.from = from;
  const chat = { pathname: isGroup ? '/chat/group' : '/chat', params } as const;
  if (replacesScreen) {
    // If an empty chat screen was rendered in advance, `replace` would show that screen without
    // loading this chat. So call `prefetch` first, which replaces the empty screen with a screen
    // for this chat.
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

/** The sequence number of the latest `openChat` call. */
let latestRequest = 0;

/**
 * Opens the chat of a role or a group, and marks its messages as read. If the user quickly presses
 * several chats, or the same chat several times, only the last press opens a chat. Never rejects.
 */
export async function openChat(id: string, options: OpenChatOptions = {}): Promise<void> {
  latestRequest += 1;
  const thisRequest = latestRequest;
  // Load the newest messages first, so that the chat does not open empty. This takes only a moment,
  // so do not check whether the user has left the screen in the meantime.
  if (!options.messageId) await preloadChat(id);
  // If `openChat` was called again in the meantime, only the later call opens its chat.
  if (thisRequest !== latestRequest) return;
  consumeUnread(id);
  showChat(id, options);
}
