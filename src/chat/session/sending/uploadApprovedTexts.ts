import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import { recordOwedReply } from '../replies/owedReplies';
import { moveRefusedUploadsToComposer } from './moveTextsToComposer';
import { storeMessages, type StoreMessagesResult } from './storeMessages';
import { uploadMessage } from './uploads';
import { showSyncStatus } from './uploadStates';

/**
 * Uploads texts that have passed moderation, and records that the role owes a reply to them.
 * Resolves when the texts are marked for upload. The upload itself continues in the background.
 */
export async function uploadApprovedTexts(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  recordOwedReply(chat.chatId, texts);
  const ids = texts.map(({ id }) => id);
  showSyncStatus(chat, ids, 'pending');
  const result = await markTextsForUpload(chat.latest, texts);
  // If the database is not open yet, the offline queue uploads the texts later.
  if (result !== 'stored') return;
  // Show the new state again. A screen that was opened meanwhile may have read the old state from
  // the database.
  showSyncStatus(chat, ids, 'pending');
  void uploadTextsOneByOne(chat, texts);
}

/** Marks texts for upload in the database, and stores texts that the database does not have. */
async function markTextsForUpload(
  chat: OpenChat,
  texts: LocalMessage[],
): Promise<StoreMessagesResult> {
  const hasDatabase = shouldUseDatabase(chat.chatId);
  // If the database fails, treat the texts as missing, because `storeMessages` tries again.
  const stored = hasDatabase ? await markStoredTextsAsPending(texts).catch(() => []) : [];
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
 * Changes the stored state of texts to "awaits upload". Resolves to the texts that the database
 * has, including those that are already uploaded.
 */
const markStoredTextsAsPending = (texts: LocalMessage[]): Promise<LocalMessage[]> =>
  MessageRepository.inTransaction(async (messages) => {
    const stored = await messages.getByIds(texts.map(({ id }) => id));
    const unmoderated = stored.filter(({ syncStatus }) => syncStatus === 'local');
    await messages.batchUpdateSyncStatus(
      unmoderated.map(({ id }) => ({ messageId: id, status: 'pending' })),
    );
    return stored;
  });

/** Uploads texts in order. Never rejects. */
async function uploadTextsOneByOne(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  for (const text of texts) {
    await uploadMessage(chat, { ...text, syncStatus: 'pending' });
  }
  await moveRefusedUploadsToComposer(chat.latest, texts);
}
