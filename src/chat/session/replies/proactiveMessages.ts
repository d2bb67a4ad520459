import { calculateMessageDelays } from '@/ai';
import { EVENTS, listenToEvent } from '@/core/events';
import type { LocalMessage } from '@/model';
import { clearUnread } from '@/roles/unread';
import type { ChatController } from '../ChatController';
import { reveal } from '../sending/stagedMessages';
import { syncMultipleMessages } from '../sending/syncMultipleMessages';

/**
 * Shows messages that the role sends on its own, with pauses as if the role were typing.
 * `BLOCKED_MESSAGE_NEW` is sent for all such messages, not only for those of blocked roles.
 */
export const listenForProactiveMessages = (chat: ChatController): (() => void) =>
  listenToEvent(EVENTS.BLOCKED_MESSAGE_NEW, ({ contactId, newMessages }) => {
    if (contactId !== chat.chatId) return;
    void syncMultipleMessages(chat, newMessages);
    const delays = calculateMessageDelays(newMessages);
    newMessages.forEach((message, i) =>
      setTimeout(() => showMessageIfOnScreen(chat, message), delays[i]),
    );
  });

function showMessageIfOnScreen(chat: ChatController, message: LocalMessage): void {
  // If the user has left the chat, do not show the message. It is already stored, and stays unread.
  if (!chat.isOnScreen()) return;
  reveal(chat, message);
  clearUnread(chat.chatId);
}
