import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { refreshUploadStates } from './uploadStates';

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
 * Ends the hiding of messages by `stage`. Unlike `reveal`, does not add the messages to the screen.
 * Call this if the messages are deleted, or if the chat will load them again.
 */
export const stopHidingMessages = (messages: LocalMessage[]): void =>
  messages.forEach(({ id }) => undisplayedMessageIds.delete(id));

/** Shows a message that `stage` has stored. Does nothing if the chat is closed. */
export function reveal(openChat: ChatController, message: LocalMessage): void {
  const chat = openChat.latest;
  undisplayedMessageIds.delete(message.id);
  if (!chat.isOnScreen() || chat.deletedIds.has(message.id) || chat.getView().hasNewer) return;
  chat.setMessages((shown) =>
    shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
  );
  // Refresh the upload state, since the message may have been uploaded while it was hidden.
  void refreshUploadStates(chat);
}
