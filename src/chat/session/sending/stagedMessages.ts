import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { showUploadStatesFromDatabase } from './uploadStates';

/**
 * Stores and uploads messages, but hides them, so that they can appear one after another, as if the
 * role were typing. For each message, the caller must later call `reveal`, which shows the message
 * immediately, or `showMessagesOnNextLoad`, which lets the message appear when the chat is next loaded.
 */
export async function stage(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/**
 * Stops hiding messages, so that they appear when the chat is next loaded; to show a message
 * immediately, call `reveal` instead. Also call this for deleted messages, because their ids are no
 * longer needed in `undisplayedMessageIds`.
 */
export const showMessagesOnNextLoad = (messages: LocalMessage[]): void =>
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
