import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { SyncStatusUpdate } from '../messages/types';
import { syncMessages } from './chatMessagesApi';
import { convertToBackendMessage } from './conversion';
import { getRoleRecalledSyncPayload } from './roleRecall';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import { sendEdits } from './sendEdits';
import { finalizeRoleRecalledMessageSync, isRoleRecalledSyncRecallFailed } from './sendRoleRecalls';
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
  // Save what the roles thought when they recalled a message. The server does not store these
  // thoughts.
  persistRoleRecallThoughts(chatId, messages);
  const { uploads, unconvertible } = convertMessages(chatId, messages);
  if (uploads.length === 0) return unconvertible;

  // The server can edit and recall only messages that it already has, so upload new ones first.
  const uploadResults = await uploadMissingMessages(cid, uploads, options);
  const results = await sendEdits(cid, uploadResults, getEditedContents(uploads), options);
  const failedRecallIds = await sendRoleRecalls(cid, messages, results);
  const updates = results.map((result) =>
    toStatusUpdate(result, failedRecallIds.has(result.clientMessageId)),
  );
  return [...updates, ...unconvertible];
}

/**
 * Recalls messages on the server that a role has recalled on this device. Resolves to the ids of
 * the messages whose recall has failed.
 */
async function sendRoleRecalls(
  cid: string,
  messages: LocalMessage[],
  results: UploadResult[],
): Promise<Set<string>> {
  const { roleRecalledMessageIds, recalledMessageIds } = await finalizeRoleRecalledMessageSync(
    cid,
    messages,
    results,
    { errorLogLabel: 'SyncService' },
  );
  const failedIds = [...roleRecalledMessageIds].filter((id) =>
    isRoleRecalledSyncRecallFailed(id, roleRecalledMessageIds, recalledMessageIds),
  );
  return new Set(failedIds);
}

function toStatusUpdate(result: UploadResult, isRecallFailed: boolean): SyncStatusUpdate {
  const messageId = result.clientMessageId;
  const serverMessageId = result.messageId || undefined;
  const hasFailed = result.status === 'failed' || isRecallFailed;
  if (hasFailed) return { messageId, serverMessageId, status: 'failed' };
  return { messageId, serverMessageId, status: 'synced', syncedAt: Date.now() };
}

/** A message as this device stores it, and the same message in the server's format. */
interface ConvertedMessage {
  message: LocalMessage;
  converted: BackendMessage;
}

interface ConversionResult {
  uploads: ConvertedMessage[];
  /** The status "failed" for each message that cannot be converted to the server's format. */
  unconvertible: SyncStatusUpdate[];
}

/** Converts messages one by one, so that an invalid message does not block the rest. */
function convertMessages(chatId: string, messages: LocalMessage[]): ConversionResult {
  const uploads: ConvertedMessage[] = [];
  const unconvertible: SyncStatusUpdate[] = [];
  for (const message of messages) {
    try {
      uploads.push({ message, converted: convertToBackendMessage(chatId, message) });
    } catch (error) {
      reportError(error, { module: 'SyncService', operation: 'convert', messageId: message.id });
      unconvertible.push({ messageId: message.id, status: 'failed' });
    }
  }
  return { uploads, unconvertible };
}

/** Returns the current contents of the messages that may have changed since their first upload. */
function getEditedContents(uploads: ConvertedMessage[]): Map<string, BackendMessage['content']> {
  const edited = uploads.filter(({ message }) => {
    const isUploadedBefore = (message.version ?? 1) > 1 || Boolean(message.serverMessageId);
    // If a role has recalled the message, do not send the content as an edit: the recall is a
    // separate request.
    return isUploadedBefore && !getRoleRecalledSyncPayload(message);
  });
  return new Map(edited.map(({ message, converted }) => [message.id, converted.content]));
}

/**
 * Uploads the messages that the server does not have yet. For all other messages, only returns the
 * result "exists": a second upload would restore messages that another device has deleted.
 */
async function uploadMissingMessages(
  cid: string,
  uploads: ConvertedMessage[],
  options?: ApiRequestOptions,
): Promise<UploadResult[]> {
  const existingResults: UploadResult[] = [];
  const missingMessages: BackendMessage[] = [];
  for (const { message, converted } of uploads) {
    const { id, serverMessageId } = message;
    if (serverMessageId) {
      existingResults.push({ clientMessageId: id, messageId: serverMessageId, status: 'exists' });
    } else {
      missingMessages.push(converted);
    }
  }
  const newResults = await uploadInOneRequest(cid, missingMessages, options);
  return [...existingResults, ...newResults];
}

/**
 * Uploads messages in one request. If the server rejects a single message, returns the status
 * "failed" for it. If the server rejects several messages, the reason may be only one of them, so
 * this function rejects.
 */
async function uploadInOneRequest(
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
