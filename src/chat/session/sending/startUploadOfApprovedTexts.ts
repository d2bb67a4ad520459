import type { LocalMessage } from '@/model';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { moveTextsRefusedByServerToComposer } from './moveTextsRefusedByServerToComposer';
import { storeMessages } from './storeMessages';
import { uploadMessage } from './uploadMessage';
import { updateSyncStatusInChat } from './uploadStates';

/**
 * Stores that moderation has approved the texts, begins to upload them, and records a pending reply,
 * which the chat requests as soon as it is open. Never rejects.
 */
export async function startUploadOfApprovedTexts(
  chat: ChatController,
  texts: LocalMessage[],
): Promise<void> {
  if (texts.length === 0) return;
  // Until they are uploaded, approved texts have the status "pending" instead of "local".
  const approved = texts.map((text): LocalMessage => ({ ...text, syncStatus: 'pending' }));
  const ids = approved.map(({ id }) => id);
  recordPendingReply(chat.chatId, approved);
  updateSyncStatusInChat(chat, ids, 'pending');
  const result = await storeMessages(chat, approved);
  // If the database has not stored the texts yet, the offline queue stores and uploads them later.
  if (result !== 'stored') return;
  // Show the status again, because a screen that was opened in the meantime may have read the old
  // status from the database.
  updateSyncStatusInChat(chat, ids, 'pending');
  void uploadInOrder(chat, approved);
}

/** Never rejects. */
async function uploadInOrder(chat: ChatController, texts: LocalMessage[]): Promise<void> {
  for (const text of texts) {
    await uploadMessage(chat, text);
  }
  await moveTextsRefusedByServerToComposer(chat, texts);
}
