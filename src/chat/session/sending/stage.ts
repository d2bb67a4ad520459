import { comingIds } from '@/ai';
import type { LocalMessage } from '@/model';
import type { OpenChat } from '../OpenChat';
import { storeMessages } from './storeMessages';
import { syncMultipleMessages } from './uploads';
import { showUploadStates } from './uploadStates';

/**
 * Stores messages that are shown later, each in its turn by `reveal`, and starts to upload them. No
 * reading of the chat shows one sooner, so whoever stages one reveals or deletes it. After a restart
 * all are shown.
 */
export async function stage(chat: OpenChat, messages: LocalMessage[]): Promise<void> {
  messages.forEach(({ id }) => comingIds.add(id));
  await storeMessages(chat, messages);
  void syncMultipleMessages(chat, messages);
}

/** Shows a staged message in the place that it has in the store, where the chat is on screen. */
export function reveal({ latest: chat }: OpenChat, message: LocalMessage): void {
  comingIds.delete(message.id);
  if (!chat.isOnScreen() || chat.deletedIds.has(message.id) || chat.getView().hasNewer) return;
  chat.setMessages((shown) =>
    shown.some(({ id }) => id === message.id) ? shown : [...shown, message],
  );
  // It may have reached the server by now.
  void showUploadStates(chat);
}
