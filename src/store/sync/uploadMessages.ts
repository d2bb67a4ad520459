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
 * Uploads messages of a chat, and resolves to their new sync statuses. A message without a new
 * status must be uploaded again later.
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
  const { uploads, unconvertible } = convertMessagesToServerFormat(chatId, messages);
  if (uploads.length === 0) return unconvertible;

  // 1. Upload new messages first, because the server can edit and recall only messages that it has.
  // Skip messages that were uploaded before: a second upload would restore messages that another
  // device has deleted.
  const knownResults = uploads.flatMap(
    ({ message }) => getUploadResultIfAlreadyOnServer(message) ?? [],
  );
  const newMessages = uploads.filter(({ message }) => !message.serverMessageId);
  const newResults = await uploadInOneRequest(
    cid,
    newMessages.map(({ converted }) => converted),
    options,
  );
  // 2. For messages that the server already had, send the edited content.
  const results = await sendMessageEdits(
    cid,
    [...knownResults, ...newResults],
    getEditedMessageContents(uploads),
    options,
  );
  // 3. If a role has recalled messages on this device, recall them on the server, too.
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
function getUploadResultIfAlreadyOnServer({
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
function convertMessagesToServerFormat(
  chatId: string,
  messages: LocalMessage[],
): MessageConversionResult {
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

/** Returns the current contents of the messages that the server may have in an older version. */
function getEditedMessageContents(
  uploads: MessageUpload[],
): Map<string, BackendMessage['content']> {
  const edited = uploads.filter(({ message }) => {
    // If the response to the upload was lost, the server has the message, but `serverMessageId` is
    // missing here. So also include messages that were edited, which have a higher version than 1.
    const mayBeOutdatedOnServer = Boolean(message.serverMessageId) || (message.version ?? 1) > 1;
    // If a role has recalled the message, do not send an edit, because a separate request sends the
    // recall.
    return mayBeOutdatedOnServer && !getRoleRecalledSyncPayload(message);
  });
  return new Map(edited.map(({ message, converted }) => [message.id, converted.content]));
}

/**
 * Uploads messages in one request. If the server refuses a request with a single message, returns
 * the status "failed" for this message. With several messages, rejects, because it is unknown which
 * message was refused.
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
