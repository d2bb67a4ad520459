import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { SyncStatusUpdate } from '../messages/types';
import { syncMessages } from './chatMessagesApi';
import { convertToBackendMessage } from './messageConversion';
import { getRoleRecalledSyncPayload } from './roleRecall';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import { sendMessageEdits } from './sendMessageEdits';
import { finalizeRoleRecalledMessageSync, isRoleRecalledSyncRecallFailed } from './sendRoleRecalls';
import type { BackendMessage, MessageUploadResult } from './serverTypes';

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

  // 1. Upload new messages, because the server can edit and recall only messages that it has. Do not
  // upload the others again: that would restore messages that another device has deleted.
  const knownResults = uploads.flatMap(({ message }) => getEarlierUploadResult(message) ?? []);
  const newMessages = uploads.filter(({ message }) => !message.serverMessageId);
  const newResults = await uploadInOneRequest(
    cid,
    newMessages.map(({ converted }) => converted),
    options,
  );
  // 2. Send edits of the messages that the server had before.
  const results = await sendMessageEdits(
    cid,
    [...knownResults, ...newResults],
    getEditedMessageContents(uploads),
    options,
  );
  // 3. Send the recalls by roles.
  const { roleRecalledMessageIds, recalledMessageIds } = await finalizeRoleRecalledMessageSync(
    cid,
    messages,
    results,
    { errorLogLabel: 'SyncService' },
  );
  const updates = results.map((result): SyncStatusUpdate => {
    const messageId = result.clientMessageId;
    const serverMessageId = result.messageId || undefined;
    const isRecallMissing = isRoleRecalledSyncRecallFailed(
      messageId,
      roleRecalledMessageIds,
      recalledMessageIds,
    );
    return result.status === 'failed' || isRecallMissing
      ? { messageId, serverMessageId, status: 'failed' }
      : { messageId, serverMessageId, status: 'synced', syncedAt: Date.now() };
  });
  return [...updates, ...unconvertible];
}

/** Returns the result "exists" if the message was uploaded before, otherwise undefined. */
function getEarlierUploadResult({
  id,
  serverMessageId,
}: LocalMessage): MessageUploadResult | undefined {
  if (!serverMessageId) return undefined;
  return { clientMessageId: id, messageId: serverMessageId, status: 'exists' };
}

/** A message as this device stores it, and the same message in the server's format. */
interface MessageUpload {
  message: LocalMessage;
  converted: BackendMessage;
}

interface MessageConversionResult {
  uploads: MessageUpload[];
  /** The status "failed" for each message that cannot be converted to the server's format. */
  unconvertible: SyncStatusUpdate[];
}

/** Converts messages one by one, so that an invalid message does not block the rest. */
function convertMessages(chatId: string, messages: LocalMessage[]): MessageConversionResult {
  const uploads: MessageUpload[] = [];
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
function getEditedMessageContents(
  uploads: MessageUpload[],
): Map<string, BackendMessage['content']> {
  const edited = uploads.filter(({ message }) => {
    // The response to the first upload may have been lost. The server then has the message, although
    // it has no `serverMessageId` here. So include all messages that were edited.
    const mayBeOutdatedOnServer = Boolean(message.serverMessageId) || (message.version ?? 1) > 1;
    // If a role has recalled the message, do not send the content as an edit: the recall is a
    // separate request.
    return mayBeOutdatedOnServer && !getRoleRecalledSyncPayload(message);
  });
  return new Map(edited.map(({ message, converted }) => [message.id, converted.content]));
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
): Promise<MessageUploadResult[]> {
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
