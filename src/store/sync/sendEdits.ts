import { isRejectedByServer, PERMANENT_ERROR_STATUSES, type ApiRequestOptions } from '@/core/api';
import type { LocalMessage } from '@/model';
import { editChatApi } from './chatMessagesApi';
import { getRoleRecalledSyncPayload } from './roleRecall';
import type { BackendMessage, UploadResult } from './serverTypes';

/**
 * Sends edits of messages that the server already has, because uploading a message again does not
 * change it. Returns the upload results, updated with the results of the edits. An edit without a
 * response has no result, so it is sent again later.
 */
export async function sendEdits(
  cid: string,
  messages: LocalMessage[],
  converted: BackendMessage[],
  uploadResults: UploadResult[],
  options?: ApiRequestOptions,
): Promise<UploadResult[]> {
  const editedIds = new Set(messages.filter(mayBeEdited).map(({ id }) => id));
  const contents = new Map(
    converted.map(({ clientMessageId, content }) => [clientMessageId, content]),
  );
  const results = uploadResults.map(async (result): Promise<UploadResult[]> => {
    const { clientMessageId: id, status } = result;
    const content = contents.get(id);
    if (status !== 'exists' || !editedIds.has(id) || !content) return [result];
    try {
      await editChatApi(cid, id, content, options);
      return [result];
    } catch (error) {
      // Another device has deleted the message on the server. Keep the copy on this device, and do not
      // send the edit again.
      if (isRejectedByServer(error, [404])) return [result];
      return isRejectedByServer(error, PERMANENT_ERROR_STATUSES)
        ? [{ ...result, status: 'failed' }]
        : [];
    }
  });
  return (await Promise.all(results)).flat();
}

/** Whether the message may have changed since its first upload. */
const mayBeEdited = (message: LocalMessage): boolean =>
  ((message.version ?? 1) > 1 || Boolean(message.serverMessageId)) &&
  !getRoleRecalledSyncPayload(message);
