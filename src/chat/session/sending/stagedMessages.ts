import { undisplayedMessageIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { showUploadStates } from './uploadStates';

/**
 * Stores and uploads messages that are displayed later, one after another. Until `reveal` is
 * called, a chat that reads the database leaves them out. So call `reveal` for each of them, or
 * delete it. After a restart, all are shown.
 */
export async function stage(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => undisplayedMessageIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/** Displays a staged message in its place, if the chat is open. */
export function reveal({ latest: chat }: OpenChat, message: LocalMessage): void {
  undisplayedMessageIds.delete(message.id);
  if (!chat.isOnScreen() || chat.deletedIds.has(message.id) || chat.getView().hasNewer) return;
  chat.setMessages((shown) =>
    shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
  );
  // The message may have been uploaded meanwhile.
  void showUploadStates(chat);
}
