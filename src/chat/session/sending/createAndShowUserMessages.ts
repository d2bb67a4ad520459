import { createMessage } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { returnToNewestMessages } from '../reading/loadChat';

interface UserMessageDetails {
  /**
   * "pending": the message can be uploaded now. "local": a text must first be moderated, an image
   * uploaded to the file storage, or a recording uploaded there and transcribed.
   */
  syncStatus: 'local' | 'pending';
  /** The time of the chat's last message, as the list of chats shows it. */
  lastMessageTime?: number;
  /** Whether the role has blocked the user. The messages are then shown as not delivered. */
  isBlocked?: boolean;
}

/**
 * Creates messages of the user, and shows them at the end of the chat. Does not store the messages.
 */
export function createAndShowUserMessages(
  chat: ChatController,
  contents: string[],
  { syncStatus, lastMessageTime = 0, isBlocked = false }: UserMessageDetails,
): LocalMessage[] {
  returnToNewestMessages(chat);
  const { messages: shown, unreadMessageIds } = chat.getView();
  // Give new messages a later time than the last message, so that they appear at the end of the
  // chat. The current time may be too early, because the last message may come from a device whose
  // clock is ahead.
  const lastTime = Math.max(shown.at(-1)?.createdAt ?? 0, lastMessageTime);
  const messages = contents.map((content, index): LocalMessage => {
    const message = createMessage('user', content, {
      blockedWhenSent: isBlocked,
      syncStatus,
    });
    return { ...message, createdAt: Math.max(message.createdAt, lastTime + 1) + index };
  });
  chat.change({
    messages: [...shown, ...messages],
    unreadMessageIds: [...unreadMessageIds, ...messages.map(({ id }) => id)],
  });
  return messages;
}

export const createAndShowUserMessage = (
  chat: ChatController,
  content: string,
  details: UserMessageDetails,
): LocalMessage => createAndShowUserMessages(chat, [content], details)[0]!;
