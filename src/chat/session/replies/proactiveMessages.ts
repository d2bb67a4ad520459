import { calculateMessageDelays } from '@/ai';
import { EVENTS, listenToEvent } from '@/core/events';
import type { LocalMessage } from '@/model';
import { clearUnread } from '@/roles/unread';
import type { ChatController } from '../ChatController';
import { reveal } from '../sending/stagedMessages';
import { syncMultipleMessages } from '../sending/uploads';

/**
 * Shows messages that the role sends on its own, one after another, with pauses that simulate
 * typing. Despite the name of the event, the role need not be blocked.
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
  // If the chat has closed, the message stays unread. It is stored already.
  if (!chat.isOnScreen()) return;
  reveal(chat, message);
  clearUnread(chat.chatId);
}
