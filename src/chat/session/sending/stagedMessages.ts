import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { showUploadStatesFromDatabase } from './uploadStates';

/**
 * Stores and uploads messages, but hides each of them until `reveal` is called. The messages can
 * then appear one after another, as if the role were typing. The caller must call `reveal` or
 * `stopHidingMessages` for each message. After a restart, all messages are shown.
 */
export async function stage(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/**
 * Allows the chat to show messages that `stage` has hidden, as soon as the chat loads them again.
 * To show a message immediately, call `reveal` instead. Also call this when hidden messages are
 * deleted.
 */
export const stopHidingMessages = (messages: LocalMessage[]): void =>
  messages.forEach(({ id }) => undisplayedMessageIds.delete(id));

/**
 * Shows a message that `stage` has stored and hidden. If the chat is closed, the message appears
 * when the chat is opened again.
 */
export function reveal(openChat: ChatController, message: LocalMessage): void {
  const chat = openChat.latest;
  undisplayedMessageIds.delete(message.id);
  if (!chat.isOnScreen() || chat.deletedIds.has(message.id) || chat.getView().hasNewer) return;
  chat.setMessages((shown) =>
    shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
  );
  // Refresh the upload state, since the message may have been uploaded while it was hidden.
  void showUploadStatesFromDatabase(chat);
}
