import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { SyncStatusUpdate } from '../messages/types';
import { syncMessages } from './chatMessagesApi';
import { convertToBackendMessage } from './conversion';
import { finalizeRoleRecalledMessageSync, isRoleRecalledSyncRecallFailed } from './roleRecall';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import { sendEdits } from './sendEdits';
import type { BackendMessage, UploadResult } from './serverTypes';

/**
 * Uploads messages of a chat, and resolves to the new sync status of each message. Messages without
 * a result, for example because an edit got no response, must be uploaded again later.
 *
 * Rejects if the server does not respond or rejects a batch of several messages. Uploading the same
 * messages again is safe, because the server recognises them by their ids.
 */
export async function uploadMessages(
  chatId: string,
  cid: string,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<SyncStatusUpdate[]> {
  // The upload leaves out what roles thought when they recalled a message, so save that here.
  persistRoleRecallThoughts(chatId, messages);
  const { converted, unconvertible } = convertMessages(chatId, messages);
  if (converted.length === 0) return unconvertible;

  // The server can edit and recall only messages that it already has, so upload new ones first.
  const uploadResults = await uploadMissingMessages(cid, messages, converted, options);
  const results = await sendEdits(cid, messages, converted, uploadResults, options);
  const { roleRecalledMessageIds, recalledMessageIds } = await finalizeRoleRecalledMessageSync(
    cid,
    messages,
    results,
    { errorLogLabel: 'SyncService' },
  );

  const syncedAt = Date.now();
  const updates = results.map((result): SyncStatusUpdate => {
    const messageId = result.clientMessageId;
    const serverMessageId = result.messageId || undefined;
    const hasFailed =
      result.status === 'failed' ||
      isRoleRecalledSyncRecallFailed(messageId, roleRecalledMessageIds, recalledMessageIds);
    if (hasFailed) return { messageId, serverMessageId, status: 'failed' };
    return { messageId, serverMessageId, status: 'synced', syncedAt };
  });
  return [...updates, ...unconvertible];
}

interface ConvertedMessages {
  converted: BackendMessage[];
  /** The status "failed" for each message that cannot be uploaded. */
  unconvertible: SyncStatusUpdate[];
}

/** Converts messages one by one, so that an invalid message does not block the rest. */
function convertMessages(chatId: string, messages: LocalMessage[]): ConvertedMessages {
  const converted: BackendMessage[] = [];
  const unconvertible: SyncStatusUpdate[] = [];
  for (const message of messages) {
    try {
      converted.push(convertToBackendMessage(chatId, message));
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'convert', messageId: message.id });
      unconvertible.push({ messageId: message.id, status: 'failed' });
    }
  }
  return { converted, unconvertible };
}

/**
 * Uploads the messages that the server does not have yet. All other messages get the result
 * "exists": if another device has deleted such a message, a second upload would restore it.
 */
async function uploadMissingMessages(
  cid: string,
  messages: LocalMessage[],
  converted: BackendMessage[],
  options?: ApiRequestOptions,
): Promise<UploadResult[]> {
  const serverIds = new Map(messages.map(({ id, serverMessageId }) => [id, serverMessageId]));
  const existingResults: UploadResult[] = [];
  const missingMessages: BackendMessage[] = [];
  for (const message of converted) {
    const { clientMessageId } = message;
    const messageId = serverIds.get(clientMessageId);
    if (messageId) existingResults.push({ clientMessageId, messageId, status: 'exists' });
    else missingMessages.push(message);
  }
  const newResults = await uploadBatch(cid, missingMessages, options);
  return [...existingResults, ...newResults];
}

/**
 * Uploads messages in one request. Rejects if the server rejects several messages together, because
 * a single message may be the reason. If it rejects a message that was uploaded alone, returns the
 * status "failed" for that message.
 */
async function uploadBatch(
  cid: string,
  messages: BackendMessage[],
  options?: ApiRequestOptions,
): Promise<UploadResult[]> {
  const [firstMessage, ...otherMessages] = messages;
  if (!firstMessage) return [];
  try {
    const response = await syncMessages(cid, messages, options);
    return response.results;
  } catch (error) {
    const isSingleRejected = otherMessages.length === 0 && isRejectedByServer(error);
    if (!isSingleRejected) throw error;
    return [{ clientMessageId: firstMessage.clientMessageId, messageId: '', status: 'failed' }];
  }
}
