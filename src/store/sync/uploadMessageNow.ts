import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { OFFICIAL_ASSISTANT_ID, type LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { getMessageSender, getServerChatId } from '../chats';
import { MessageRepository } from '../messages/MessageRepository';
import { canSyncMessage } from './messageConversion';
import { runRequestWithMessageLocks } from './messageRequestsInFlight';
import type { ServerChat } from './serverTypes';
import { recordChatUpload, storeMessageUploadResults } from './storeMessageUploadResults';
import { uploadMessages } from './uploadMessages';

/**
 * What happened to a single message:
 * - "uploaded": the server has the current message.
 * - "unnecessary": there is nothing to upload now, for example because the message was deleted.
 * - "later": the message stays pending.
 * - "rejected": the server has rejected the message.
 */
export type MessageUploadOutcome = 'uploaded' | 'unnecessary' | 'later' | 'rejected';

/**
 * Uploads a single message immediately, instead of waiting for the next regular upload. Rejects if
 * the database fails.
 */
export async function uploadMessageNow(
  chatId: string,
  message: LocalMessage,
): Promise<MessageUploadOutcome> {
  const signal = getSessionSignal();
  if (chatId === OFFICIAL_ASSISTANT_ID) {
    // Messages to the official assistant are never uploaded. Store the same data as after an
    // upload, so that these messages do not count as pending.
    await MessageRepository.updateSyncStatus(message.id, 'synced', Date.now());
    await recordChatUpload(chatId, message.id);
    return 'unnecessary';
  }
  // The server accepts a message only if it knows the chat and the sender. New chats and roles must
  // first be created there.
  const cid = getServerChatId(chatId);
  const senderId = getMessageSender(chatId, message)?.serverId;
  if (!cid || !senderId) return 'later';
  const isOnline = await isConnected();
  if (!isOnline) return 'later';

  return runRequestWithMessageLocks([message.id], async () => {
    // Read the stored message, because `message` may be outdated. The user may have edited the
    // text, or the app may have corrected the time of the message, because the clock of this device
    // was slow.
    const stored = await MessageRepository.getById(message.id);
    if (signal.aborted) return 'later';
    const isDeleted = !stored;
    if (isDeleted) return 'unnecessary';
    const isUploaded = stored.syncStatus === 'synced';
    if (isUploaded || !canSyncMessage(stored)) return 'unnecessary';
    return uploadStoredMessage({ chatId, cid }, stored, signal);
  });
}

async function uploadStoredMessage(
  chat: ServerChat,
  message: LocalMessage,
  signal: AbortSignal,
): Promise<MessageUploadOutcome> {
  const { chatId } = chat;
  try {
    const uploads = await uploadMessages(chat, [message]);
    // After a sign-out, store nothing, because the database belongs to the next user.
    if (signal.aborted) return 'later';
    await storeMessageUploadResults(chatId, uploads);
    if (uploads.some(({ isRejected }) => isRejected)) return 'rejected';
    if (!signal.aborted) await recordChatUpload(chatId, message.id);
    return 'uploaded';
  } catch (error) {
    logger.warning(`[SyncService] Failed to sync message ${message.id} for chat ${chatId}:`, error);
    // Upload the message again later, even if only storing the results has failed. This is safe,
    // because the server recognises the message by its id.
    if (!signal.aborted) await MessageRepository.updateSyncStatus(message.id, 'pending');
    return 'later';
  }
}
