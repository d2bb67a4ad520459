import type { ApiRequestOptions } from '@/core/api';
import type { LocalMessage } from '@/model';
import type { SyncStatusUpdate } from '../messages/types';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import { sendMessageEdits } from './sendMessageEdits';
import { sendRoleRecalls } from './sendRoleRecalls';
import { uploadNewMessages } from './uploadNewMessages';

export interface UploadedMessageStatus extends SyncStatusUpdate {
  /** Differs from the stored content if the message was edited during the upload. */
  uploadedContent: string;
}

/**
 * Uploads messages of a chat with their edits and recalls. If this function rejects or returns no
 * status for a message, upload the message again. This creates no duplicates on the server.
 */
export async function uploadMessages(
  chatId: string,
  cid: string,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<UploadedMessageStatus[]> {
  persistRoleRecallThoughts(chatId, messages);
  // Upload new messages first, because the server can edit and recall only messages that it has.
  const uploadResults = await uploadNewMessages(chatId, cid, messages, options);
  const editResults = await sendMessageEdits(cid, messages, uploadResults, options);
  const results = await sendRoleRecalls(cid, messages, editResults, {
    errorLogLabel: 'SyncService',
  });

  const contentsById = new Map(messages.map(({ id, content }) => [id, content]));
  return results.flatMap(({ clientMessageId, messageId, status }) => {
    const uploadedContent = contentsById.get(clientMessageId);
    if (uploadedContent === undefined) return [];
    const update = {
      messageId: clientMessageId,
      serverMessageId: messageId || undefined,
      uploadedContent,
    };
    return status === 'failed'
      ? { ...update, status }
      : { ...update, status: 'synced', syncedAt: Date.now() };
  });
}
