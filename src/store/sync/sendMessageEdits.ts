import { isRejectedByServer, PERMANENT_ERROR_STATUSES, type ApiRequestOptions } from '@/core/api';
import { editChatApi } from './chatMessagesApi';
import type { BackendMessage, MessageUploadResult } from './serverTypes';

/**
 * Sends the new content of edited messages that the server already has. Uploading such a message
 * again would not change it on the server. `editedContents` contains the current contents by
 * message id.
 *
 * Returns the results of the uploads and the edits. If an edit gets no response, the result of its
 * message is left out, so that the app sends the edit again later.
 */
export async function sendMessageEdits(
  cid: string,
  uploadResults: MessageUploadResult[],
  editedContents: ReadonlyMap<string, BackendMessage['content']>,
  options?: ApiRequestOptions,
): Promise<MessageUploadResult[]> {
  const results = await Promise.all(
    uploadResults.map(async (result) => {
      const content = editedContents.get(result.clientMessageId);
      if (content === undefined || result.status !== 'exists') return result;
      return sendMessageEdit(cid, result, content, options);
    }),
  );
  return results.filter((result) => result !== null);
}

/**
 * Sends the edit of one message. Resolves to the upload result, whose status is "failed" if the
 * server has rejected the edit. Resolves to null if the server does not respond, so that the edit
 * is sent again later.
 */
async function sendMessageEdit(
  cid: string,
  uploadResult: MessageUploadResult,
  content: BackendMessage['content'],
  options?: ApiRequestOptions,
): Promise<MessageUploadResult | null> {
  try {
    await editChatApi(cid, uploadResult.clientMessageId, content, options);
    return uploadResult;
  } catch (error) {
    // If another device has deleted the message on the server, keep the copy on this device, and do
    // not send the edit again.
    if (isRejectedByServer(error, [404])) return uploadResult;
    const isRejected = isRejectedByServer(error, PERMANENT_ERROR_STATUSES);
    return isRejected ? { ...uploadResult, status: 'failed' } : null;
  }
}
