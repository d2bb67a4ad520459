import { isRejectedByServer, PERMANENT_ERROR_STATUSES, type ApiRequestOptions } from '@/core/api';
import type { LocalMessage } from '@/model';
import { editChatApi } from './chatMessagesApi';
import { toServerContent } from './messageConversion';
import { getRoleRecalledSyncPayload } from './roleRecall';
import type { MessageUploadResult } from './serverTypes';

/**
 * Sends edits of messages that the server already has, because another upload would not change
 * them. Returns the updated results, without the messages whose edits must be sent again later.
 */
export async function sendMessageEdits(
  cid: string,
  messages: LocalMessage[],
  uploadResults: MessageUploadResult[],
  options?: ApiRequestOptions,
): Promise<MessageUploadResult[]> {
  const editedById = new Map(messages.filter(mayBeEdited).map((message) => [message.id, message]));
  const results = await Promise.all(
    uploadResults.map(async (result): Promise<MessageUploadResult[]> => {
      const edited = editedById.get(result.clientMessageId);
      const isOutdatedOnServer = edited && result.status === 'exists';
      if (!isOutdatedOnServer) return [result];
      const outcome = await sendMessageEdit(cid, edited, options);
      if (outcome === 'unavailable') return [];
      return [outcome === 'rejected' ? { ...result, status: 'failed' } : result];
    }),
  );
  return results.flat();
}

/** Whether the message may have been edited since its first upload. */
function mayBeEdited(message: LocalMessage): boolean {
  // A message with a `serverMessageId` is only uploaded again if it has changed. The id is missing
  // if the first response was lost, so also check `version`, which is above 1 after an edit.
  const hasChanged = Boolean(message.serverMessageId) || (message.version ?? 1) > 1;
  // Skip messages that a role has recalled. Their content has changed, too, but a separate request
  // sends the recall.
  return hasChanged && !getRoleRecalledSyncPayload(message);
}

/**
 * - "done": the edit need not be sent again.
 * - "rejected": the server has refused the edit.
 * - "unavailable": the edit may succeed later.
 */
type EditOutcome = 'done' | 'rejected' | 'unavailable';

/** Sends the edit of one message. Never rejects. */
async function sendMessageEdit(
  cid: string,
  message: LocalMessage,
  options?: ApiRequestOptions,
): Promise<EditOutcome> {
  try {
    await editChatApi(cid, message.id, toServerContent(message), options);
    return 'done';
  } catch (error) {
    // If another device has deleted the message on the server, keep the copy on this device, and do
    // not send the edit again.
    if (isRejectedByServer(error, [404])) return 'done';
    return isRejectedByServer(error, PERMANENT_ERROR_STATUSES) ? 'rejected' : 'unavailable';
  }
}
