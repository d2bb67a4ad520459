import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { SyncService } from '@/store/sync';
import type { ChatController } from '../ChatController';
import type { StoreMessagesResult } from './storeMessages';
import { showMessagesAsWaitingForUpload, showUploadStatesFromDatabase } from './uploadStates';

/**
 * Uploads the stored copy of `message`, which may be newer. Resolves to false if the upload has
 * failed and is repeated later. Never rejects.
 */
export async function uploadMessage(chat: ChatController, message: LocalMessage): Promise<boolean> {
  const { chatId, session } = chat;
  if (session.aborted) return false;
  let isDone = false;
  try {
    isDone = await SyncService.syncMessage(chatId, message);
    if (!isDone) showMessagesAsWaitingForUpload(chat, [message]);
  } catch (error) {
    const messageId = message.id;
    reportError(error, { module: 'useChatSync', operation: 'uploadMessage', chatId, messageId });
  }
  await showUploadStatesFromDatabase(chat);
  return isDone;
}

/**
 * Uploads a new message as soon as it is stored. Skips "local" messages, which still wait for
 * moderation or for the upload of their file. Resolves to false if the message could not be stored
 * or uploaded yet. Never rejects.
 */
export async function syncSingleMessage(
  chat: ChatController,
  message: LocalMessage,
  storing: Promise<StoreMessagesResult>,
): Promise<boolean> {
  const result = await storing;
  if (result !== 'stored') return false;
  return message.syncStatus === 'local' || uploadMessage(chat, message);
}
