import type { LocalMessage } from '@/model';
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { OpenChat } from '../OpenChat';
import { recordOwedReply } from '../replies/owedReplies';
import { moveRefusedUploadsToComposer } from './moveTextsToComposer';
import { storeMessages } from './storeMessages';
import { uploadMessage } from './uploads';
import { showSyncStatus } from './uploadStates';

/**
 * Uploads texts that have passed moderation, and records that the role owes a reply to them.
 * Resolves when the texts are marked for upload. The upload itself continues in the background.
 */
export async function uploadApprovedTexts(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  if (texts.length === 0) return;
  const ids = texts.map(({ id }) => id);
  const showPending = () =>
    [chat, chat.latest].forEach((shown) => showSyncStatus(shown, ids, 'pending'));

  recordOwedReply(chat.chatId, texts);
  showPending();
  const isStored = await markForUpload(chat.latest, texts);
  // If the database is not open yet, the offline queue uploads the texts later.
  if (!isStored) return;
  // Show the new state again. A screen that was opened after the first call of `showPending` may
  // have read the old state from the database.
  showPending();
  void uploadOneByOne(chat, texts);
}

/**
 * Changes the stored state of texts from "awaits moderation" to "awaits upload". Resolves to
 * whether the database has all of them.
 */
async function markForUpload(chat: OpenChat, texts: LocalMessage[]): Promise<boolean> {
  const ids = texts.map(({ id }) => id);
  const stored = shouldUseDatabase(chat.chatId)
    ? await MessageRepository.inTransaction(async (messages) => {
        const known = await messages.getByIds(ids);
        const unmoderated = known.filter(({ syncStatus }) => syncStatus === 'local');
        await messages.batchUpdateSyncStatus(
          unmoderated.map(({ id }) => ({ messageId: id, status: 'pending' })),
        );
        return known;
      })
    : [];
  const missing = texts.filter((text) => !stored.some(({ id }) => id === text.id));
  if (missing.length === 0) return true;
  return storeMessages(
    chat,
    missing.map((text) => ({ ...text, syncStatus: 'pending' })),
  );
}

async function uploadOneByOne(chat: OpenChat, texts: LocalMessage[]): Promise<void> {
  for (const text of texts) {
    await uploadMessage(chat, { ...text, syncStatus: 'pending' });
  }
  await moveRefusedUploadsToComposer(chat.latest, texts);
}
