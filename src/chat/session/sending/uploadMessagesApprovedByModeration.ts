import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { moveTextsRefusedByServerToComposer } from './moveTextsToComposer';
import { storeMessages, type StoreMessagesResult } from './storeMessages';
import { uploadMessage } from './uploads';
import { updateSyncStatusInChat } from './uploadStates';

/**
 * Starts to upload texts that have passed moderation, and records that the role must reply to them.
 * The list shows the texts as approved as soon as this function is called. Does not wait until the
 * upload has ended. Never rejects.
 */
export async function uploadMessagesApprovedByModeration(
  chat: ChatController,
  texts: LocalMessage[],
): Promise<void> {
  if (texts.length === 0) return;
  recordPendingReply(chat.chatId, texts);
  const ids = texts.map(({ id }) => id);
  updateSyncStatusInChat(chat, ids, 'pending');
  const result = await markApprovedMessagesForUpload(chat, texts);
  // If the database has not stored the texts yet, the offline queue stores and uploads them later.
  if (result !== 'stored') return;
  // Show the status again, because a screen that was opened in the meantime may show the old status
  // from the database.
  updateSyncStatusInChat(chat, ids, 'pending');
  void uploadMessagesOneByOne(chat, texts);
}

/**
 * Marks texts that moderation has approved as "pending" in the database, so that they are uploaded.
 * Stores texts that are missing from the database.
 */
async function markApprovedMessagesForUpload(
  chat: ChatController,
  texts: LocalMessage[],
): Promise<StoreMessagesResult> {
  const storedIds = shouldUseDatabase(chat.chatId) ? await markStoredMessagesForUpload(texts) : [];
  const missing = texts.filter(({ id }) => !storedIds.includes(id));
  if (missing.length === 0) return 'stored';
  // After a sign-out, the texts stay in the offline queue until their user signs in again. Storing
  // them now would add them to the next user's messages.
  if (chat.session.aborted) return 'queued';
  return storeMessages(
    chat,
    missing.map((text) => ({ ...text, syncStatus: 'pending' })),
  );
}

/**
 * Marks the stored texts as ready for upload, and resolves to their ids. Never rejects: if the
 * database fails, treats all texts as missing, so that `storeMessages` tries to store them again.
 */
async function markStoredMessagesForUpload(texts: LocalMessage[]): Promise<string[]> {
  try {
    return await MessageRepository.inTransaction(async (messages) => {
      const stored = await messages.getByIds(texts.map(({ id }) => id));
      // Skip texts that are already uploaded. `texts` may still contain their old status.
      const unmoderated = stored.filter(({ syncStatus }) => syncStatus === 'local');
      await messages.batchUpdateSyncStatus(
        unmoderated.map(({ id }) => ({ messageId: id, status: 'pending' })),
      );
      return stored.map(({ id }) => id);
    });
  } catch (error) {
    logger.error('Failed to mark approved messages for upload:', error);
    return [];
  }
}

/** Uploads texts in order. Skips texts that are already uploaded. Never rejects. */
async function uploadMessagesOneByOne(chat: ChatController, texts: LocalMessage[]): Promise<void> {
  for (const text of texts) {
    await uploadMessage(chat, text);
  }
  await moveTextsRefusedByServerToComposer(chat, texts);
}
