import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { StatusUpdate } from '../messages/types';
import { syncMessages } from './chatMessagesApi';
import { convertToBackendMessage } from './conversion';
import { finalizeRoleRecalledMessageSync, isRoleRecalledSyncRecallFailed } from './roleRecall';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import { sendEdits } from './sendEdits';
import type { BackendMessage, UploadResult } from './serverTypes';

/**
 * Uploads messages of a chat, and returns the new status of each. Rejects if there is no response,
 * for example after a timeout. The messages can then be uploaded again, because the server recognizes
 * those that it has by their ids. The same applies to messages that are missing in the result.
 */
export async function uploadMessages(
  chatId: string,
  cid: string,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<StatusUpdate[]> {
  persistRoleRecallThoughts(chatId, messages);
  const { converted, unconvertible } = convertMessages(chatId, messages);
  if (converted.length === 0) return unconvertible;

  // Messages that the server already had are only edited. Another upload would restore a message
  // that was deleted on another device.
  const serverIds = new Map(messages.map(({ id, serverMessageId }) => [id, serverMessageId]));
  const knownResults: UploadResult[] = [];
  const newMessages: BackendMessage[] = [];
  for (const message of converted) {
    const { clientMessageId } = message;
    const messageId = serverIds.get(clientMessageId);
    if (messageId) knownResults.push({ clientMessageId, messageId, status: 'exists' });
    else newMessages.push(message);
  }
  const newResults = await uploadNewMessages(cid, newMessages, options);
  const uploadResults = [...knownResults, ...newResults];
  const results = await sendEdits(cid, messages, converted, uploadResults, options);

  const { roleRecalledMessageIds, recalledMessageIds } = await finalizeRoleRecalledMessageSync(
    cid,
    messages,
    results,
    { errorLogLabel: 'SyncService' },
  );
  const syncedAt = Date.now();
  const updates = results.map((result): StatusUpdate => {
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

/** Converts messages one by one, so that an invalid message does not block the others. */
function convertMessages(chatId: string, messages: LocalMessage[]) {
  const converted: BackendMessage[] = [];
  const unconvertible: StatusUpdate[] = [];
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
 * Rejects if the server refuses a batch, because the reason may be a single message in it. If it
 * refuses a message that was uploaded alone, that message has failed.
 */
async function uploadNewMessages(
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
    const isSingleRefused = otherMessages.length === 0 && isRejectedByServer(error);
    if (!isSingleRefused) throw error;
    return [{ clientMessageId: firstMessage.clientMessageId, messageId: '', status: 'failed' }];
  }
}
