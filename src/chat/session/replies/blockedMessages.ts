import { calculateMessageDelays } from '@/ai';
import { EVENTS, listen } from '@/core/events';
import type { LocalMessage } from '@/model';
import { clearUnread } from '@/roles/unread';
import type { OpenChat } from '../OpenChat';
import { reveal } from '../sending/stage';
import { syncMultipleMessages } from '../sending/uploads';

/** Shows what the role writes unasked, as if it were typed. */
export const followBlockedMessages = (chat: OpenChat): (() => void) =>
  listen(EVENTS.BLOCKED_MESSAGE_NEW, ({ contactId, newMessages }) => {
    if (contactId !== chat.chatId) return;
    void syncMultipleMessages(chat, newMessages);
    const delays = calculateMessageDelays(newMessages);
    newMessages.forEach((message, i) => setTimeout(() => append(chat, message), delays[i]));
  });

function append(chat: OpenChat, message: LocalMessage): void {
  // Whoever has left finds it stored, and still unread.
  if (!chat.isOnScreen()) return;
  reveal(chat, message);
  clearUnread(chat.chatId);
}
