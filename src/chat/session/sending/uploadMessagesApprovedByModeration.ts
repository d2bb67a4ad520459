import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';
import { recordPendingReply } from '../replies/pendingReplies';
import { moveTextsRefusedByServerToComposer } from './moveTextsToComposer';
import { storeMessages, type StoreMessagesResult } from './storeMessages';
import { uploadMessage } from './uploads';
import { showSyncStatus } from './uploadStates';

/**
 * Starts to upload texts that have passed moderation, and records that the role must reply to them.
 * Does not wait until the upload has ended.
 */
export async function uploadMessagesApprovedByModeration(
  chat: ChatController,
  texts: LocalMessage[],
): Promise<void> {
  if (texts.length === 0) return;
  recordPendingReply(chat.chatId, texts);
  const ids = texts.map(({ id }) => id);
  showSyncStatus(chat, ids, 'pending');
  const result = await markApprovedMessagesForUpload(chat.latest, texts);
  // If the database has not stored the texts yet, the offline queue stores and uploads them later.
  if (result !== 'stored') return;
  // Show the status again, because a screen that was opened in the meantime may show the old status
  // from the database.
  showSyncStatus(chat, ids, 'pending');
  void uploadMessagesOneByOne(chat, texts);
}

/**
 * Marks texts that moderation has approved as "pending" in the database, so that they are uploaded.
 * Stores texts that are missing in the database.
 */
async function markApprovedMessagesForUpload(
  chat: ChatController,
  texts: LocalMessage[],
): Promise<StoreMessagesResult> {
  const hasDatabase = shouldUseDatabase(chat.chatId);
  // If the database fails, treat all texts as missing, so that `storeMessages` tries to store them
  // again.
  const stored = hasDatabase ? await markStoredMessagesForUpload(texts).catch(() => []) : [];
  const storedIds = new Set(stored.map(({ id }) => id));
  const missing = texts.filter(({ id }) => !storedIds.has(id));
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
 * Marks the stored texts as ready for upload. Resolves to the texts that were found in the
 * database, so that the caller can store the missing ones.
 */
const markStoredMessagesForUpload = (texts: LocalMessage[]): Promise<LocalMessage[]> =>
  MessageRepository.inTransaction(async (messages) => {
    const stored = await messages.getByIds(texts.map(({ id }) => id));
    const unmoderated = stored.filter(({ syncStatus }) => syncStatus === 'local');
    await messages.batchUpdateSyncStatus(
      unmoderated.map(({ id }) => ({ messageId: id, status: 'pending' })),
    );
    return stored;
  });

/** Uploads texts in order. Never rejects. */
async function uploadMessagesOneByOne(chat: ChatController, texts: LocalMessage[]): Promise<void> {
  for (const text of texts) {
    await uploadMessage(chat, { ...text, syncStatus: 'pending' });
  }
  await moveTextsRefusedByServerToComposer(chat.latest, texts);
}
