import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { showUploadStates } from './uploadStates';

/**
 * Stores and uploads messages that are shown later, one after another, like messages that the role
 * is typing. They stay hidden until `reveal` is called, so the caller must reveal or delete each
 * message. After a restart, all messages are shown.
 */
export async function stage(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/** Shows a message that `stage` has stored. Does nothing if the chat is closed. */
export function reveal({ latest: chat }: OpenChat, message: LocalMessage): void {
  undisplayedMessageIds.delete(message.id);
  if (!chat.isOnScreen() || chat.deletedIds.has(message.id) || chat.getView().hasNewer) return;
  chat.setMessages((shown) =>
    shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
  );
  // Refresh the upload state, since the message may have been uploaded while it was hidden.
  void showUploadStates(chat);
}
