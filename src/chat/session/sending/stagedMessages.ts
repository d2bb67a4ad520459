import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './syncMultipleMessages';
import { showUploadStatesFromDatabase } from './uploadStates';

/**
 * Stores and uploads messages, but hides them until the caller calls `reveal` or
 * `stopHidingMessages`. The messages can then appear one after another, as if the role were typing.
 * After a restart of the app, no message is hidden. Never rejects.
 */
export async function stage(chat: ChatController, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/**
 * Stops hiding messages, so that they appear when the chat is next loaded. Also call this for
 * deleted messages, because their ids are no longer needed in `undisplayedMessageIds`.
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
  if (!chat.isOnScreen() || chat.deletedIds.has(message.id)) return;
  // If the list shows old messages, do not add the new message. The list loads it when the user
  // scrolls down to the newest messages.
  if (chat.getView().hasNewer) return;
  // `setMessages` sorts the list by time.
  chat.setMessages((shown) =>
    shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
  );
  // Refresh the upload state, since the message may have been uploaded while it was hidden.
  void showUploadStatesFromDatabase(chat);
}
