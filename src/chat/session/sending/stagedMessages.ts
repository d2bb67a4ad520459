import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { showUploadStates } from './uploadStates';

/**
 * Stores and uploads messages that are displayed later, one after another, as if the role typed
 * them. They stay hidden until `reveal` is called, so the caller must reveal or delete each of
 * them. After a restart, all of them are shown.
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
  // The message may have been uploaded while it was hidden.
  void showUploadStates(chat);
}
