import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { SyncService } from '@/store/sync';
import type { ChatController } from '../ChatController';
import type { StoreMessagesResult } from './storeMessages';
import { showMessagesAsWaitingForUpload, showUploadStatesFromDatabase } from './uploadStates';

/**
 * Uploads the stored copy of `message`, which may be newer. Resolves to true if the upload has
 * succeeded or was unnecessary. Never rejects: a failed upload is repeated later.
 */
export async function uploadMessage(chat: ChatController, message: LocalMessage): Promise<boolean> {
  const { chatId, session } = chat;
  if (session.aborted) return false;
  try {
    const isDone = await SyncService.syncMessage(chatId, message);
    if (!isDone) showMessagesAsWaitingForUpload(chat, [message]);
    return isDone;
  } catch (error) {
    const messageId = message.id;
    reportError(error, { module: 'useChatSync', operation: 'uploadMessage', chatId, messageId });
    return false;
  } finally {
    await showUploadStatesFromDatabase(chat);
  }
}

/**
 * Uploads a new message as soon as it is stored. Skips "local" messages, which still wait for
 * moderation or for the upload of their file. Never rejects, but resolves to false if the message
 * could not be stored or uploaded.
 */
export async function syncSingleMessage(
  chat: ChatController,
  message: LocalMessage,
  storing: Promise<StoreMessagesResult>,
): Promise<boolean> {
  const result = await storing;
  if (result !== 'stored') return false;
  if (message.syncStatus === 'local') return true;
  return uploadMessage(chat, message);
}
