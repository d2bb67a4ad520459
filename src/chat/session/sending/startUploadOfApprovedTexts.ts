import { logger } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { moveTextsRefusedByServerToComposer } from './moveTextsRefusedByServerToComposer';
import { storeMessages } from './storeMessages';
import { uploadMessage } from './uploadMessage';
import { updateSyncStatusInChat } from './uploadStates';

/**
 * Also records a pending reply, which the chat requests as soon as it is open. Resolves without
 * waiting for the upload. Never rejects.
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
  const isStored = await storeApproval(chat, approved);
  // If the database has not stored the texts yet, the offline queue stores and uploads them later.
  if (!isStored) return;
  // Show the status again, because a screen that was opened in the meantime may have read the old
  // status from the database.
  updateSyncStatusInChat(chat, ids, 'pending');
  void uploadInOrder(chat, approved);
}

/** Resolves to whether the database has stored the approval of all texts. */
async function storeApproval(chat: ChatController, approved: LocalMessage[]): Promise<boolean> {
  const storedIds = shouldUseDatabase(chat.chatId) ? await approveStoredTexts(approved) : [];
  const missing = approved.filter(({ id }) => !storedIds.includes(id));
  if (missing.length === 0) return true;
  // After a sign-out, the texts stay in the offline queue until their user signs in again. Storing
  // them now would add them to the next user's messages.
  if (chat.session.aborted) return false;
  const result = await storeMessages(chat, missing);
  return result === 'stored';
}

/**
 * Changes the status of those texts that the database has, and resolves to their ids. Never rejects:
 * if the database fails, resolves to an empty list, so that `storeMessages` tries to store the texts
 * again.
 */
async function approveStoredTexts(approved: LocalMessage[]): Promise<string[]> {
  try {
    return await MessageRepository.inTransaction(async (messages) => {
      const stored = await messages.getByIds(approved.map(({ id }) => id));
      // Skip texts that are uploaded already, for example by another screen of the same chat.
      const unmarked = stored.filter(({ syncStatus }) => syncStatus === 'local');
      await messages.batchUpdateSyncStatus(
        unmarked.map(({ id }) => ({ messageId: id, status: 'pending' })),
      );
      return stored.map(({ id }) => id);
    });
  } catch (error) {
    logger.error('Failed to mark approved messages for upload:', error);
    return [];
  }
}

/** Never rejects. */
async function uploadInOrder(chat: ChatController, texts: LocalMessage[]): Promise<void> {
  for (const text of texts) {
    await uploadMessage(chat, text);
  }
  await moveTextsRefusedByServerToComposer(chat, texts);
}
