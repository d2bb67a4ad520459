import { isRejectedByServer, PERMANENT_ERROR_STATUSES, type ApiRequestOptions } from '@/core/api';
import { editChatApi } from './chatMessagesApi';
import type { BackendMessage, MessageUploadResult } from './serverTypes';

/**
 * Sends edits of messages that the server already has, because uploading a message again does not
 * change it. `editedContents` contains the current content of each message that may have been
 * edited, by message id.
 *
 * Returns the upload results, updated with the results of the edits. If an edit gets no response,
 * leaves out the result of its message, so that the edit is sent again later.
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
      if (!content || result.status !== 'exists') return result;
      return sendMessageEdit(cid, result, content, options);
    }),
  );
  return results.flatMap((result) => result ?? []);
}

/**
 * Sends the edit of one message. Resolves to `uploadResult`, with the status "failed" if the server
 * rejects the edit. Resolves to null if the server does not respond.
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
