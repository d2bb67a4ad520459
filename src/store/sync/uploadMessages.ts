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
 * Uploads messages of a chat, and resolves to their new sync statuses. If a status is missing or
 * the function rejects, upload the messages again: this is safe, because the server recognises
 * messages by their ids.
 *
 * Also saves the thoughts of roles that have recalled (taken back) a message on this device, because
 * the server does not store them.
 */
export async function uploadMessages(
  chatId: string,
  cid: string,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<SyncStatusUpdate[]> {
  persistRoleRecallThoughts(chatId, messages);
  const { uploads, unconvertible } = convertMessagesToServerFormat(chatId, messages);
  if (uploads.length === 0) return unconvertible;

  // 1. Upload new messages first, because the server can edit and recall only messages that it has.
  // Skip messages that were uploaded before: a second upload would restore messages that another
  // device has deleted.
  const newMessages = uploads.filter(({ message }) => !message.serverMessageId);
  const newResults = await uploadInOneRequest(
    cid,
    newMessages.map(({ converted }) => converted),
    options,
  );
  // 2. Send the new content of edited messages, because step 1 does not change messages that the
  // server already has.
  const results = await sendMessageEdits(
    cid,
    [...getEarlierUploadResults(uploads), ...newResults],
    getEditedMessageContents(uploads),
    options,
  );
  // 3. If a role has recalled a message on this device, recall it on the server, too.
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

/**
 * Returns results for the messages that were uploaded before, without a request. If the server
 * still has these messages, a second upload would return the same results.
 */
const getEarlierUploadResults = (uploads: MessageUpload[]): MessageUploadResult[] =>
  uploads.flatMap(({ message: { id, serverMessageId } }) =>
    serverMessageId
      ? [{ clientMessageId: id, messageId: serverMessageId, status: 'exists' as const }]
      : [],
  );

/**
 * Returns the contents of messages that may have been edited since their first upload. Uploading
 * such a message again would not change it on the server, so its content is sent separately.
 */
function getEditedMessageContents(
  uploads: MessageUpload[],
): Map<string, BackendMessage['content']> {
  const edited = uploads.filter(({ message }) => {
    // The server has all messages with a `serverMessageId`. If the response to an upload was lost,
    // the server also has a message without this id. The content there is outdated only if the
    // message was edited, and each edit increases `version`, which begins with 1.
    const mayBeOutdatedOnServer = Boolean(message.serverMessageId) || (message.version ?? 1) > 1;
    // When a role recalls a message, this device replaces the content, as for an edit. Skip such
    // messages, because a separate request sends the recall.
    return mayBeOutdatedOnServer && !getRoleRecalledSyncPayload(message);
  });
  return new Map(edited.map(({ message, converted }) => [message.id, converted.content]));
}

/**
 * Uploads messages in one request. If the server refuses a request with only one message, returns
 * the status "failed" for this message. If the server refuses a request with several messages,
 * rejects, because any of them may be the cause.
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
