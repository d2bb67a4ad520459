import { isRejectedByServer, PERMANENT_ERROR_STATUSES, type ApiRequestOptions } from '@/core/api';
import type { LocalMessage } from '@/model';
import { editChatApi } from './chatMessagesApi';
import { toServerContent } from './messageConversion';
import { getRoleRecalledSyncPayload } from './roleRecall';
import type { MessageUploadResult } from './serverTypes';

/**
 * Sends the new content of edited messages that the server already has. Uploading such a message
 * again would not change it on the server. `uploadResults` are the results of uploading `messages`.
 *
 * Returns the results of the uploads and the edits. Leaves out messages whose edit may succeed
 * later, so that the app sends the edit again.
 */
export async function sendMessageEdits(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
  options?: ApiRequestOptions,
): Promise<MessageUploadResult[]> {
  const editedById = new Map(messages.filter(mayBeEdited).map((message) => [message.id, message]));
  const results = await Promise.all(
    uploadResults.map(async (result) => {
      const edited = editedById.get(result.clientMessageId);
      const isOutdatedOnServer = edited && result.status === 'exists';
      return isOutdatedOnServer ? sendMessageEdit(cid, edited, result, options) : result;
    }),
  );
  return results.filter((result) => result !== null);
}

/** Whether the message may have been edited since its first upload. */
function mayBeEdited(message: LocalMessage): boolean {
  // A message with a `serverMessageId` was uploaded before, and is only uploaded again after an
  // edit. If the response to the first upload was lost, this id is missing. But each edit also
  // increases `version`, which begins with 1.
  const hasChanged = Boolean(message.serverMessageId) || (message.version ?? 1) > 1;
  // When a role recalls a message, this device replaces the content, as for an edit. Skip such
  // messages, because a separate request sends the recall.
  return hasChanged && !getRoleRecalledSyncPayload(message);
}

/**
 * Sends the edit of one message. Resolves to the upload result, whose status is "failed" if the
 * server has rejected the edit. Resolves to null if the edit may succeed later.
 */
async function sendMessageEdit(
  cid: string,
  message: LocalMessage,
  uploadResult: MessageUploadResult,
  options?: ApiRequestOptions,
): Promise<MessageUploadResult | null> {
  try {
    await editChatApi(cid, message.id, toServerContent(message), options);
    return uploadResult;
  } catch (error) {
    // If another device has deleted the message on the server, keep the copy on this device, and do
    // not send the edit again.
    if (isRejectedByServer(error, [404])) return uploadResult;
    const isRejected = isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
    return isRejected ? { ...uploadResult, status: 'failed' } : null;
  }
}
