import { isRejectedByServer, PERMANENT_ERROR_STATUSES, type ApiRequestOptions } from '@/core/api';
import type { LocalMessage } from '@/model';
import { editChatApi } from './chatMessagesApi';
import { toServerContent } from './messageConversion';
import { recallRoleMessageOnServer } from './recallRoleMessages';
import { getRoleRecalledSyncPayload } from './roleRecall';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import type { MessageUploadResult, ServerChat } from './serverTypes';
import { uploadNewMessages } from './uploadNewMessages';

export interface UploadedMessage {
  /** The message as it was uploaded. The stored copy may have been edited in the meantime. */
  message: LocalMessage;
  /** Missing if the server has rejected a new message. */
  serverMessageId?: string;
  /** Whether the server has rejected the message, its edit or its recall. */
  isRejected: boolean;
}

/**
 * Uploads messages of a chat with their edits and recalls. If this function rejects or returns no
 * result for a message, upload the message again. This creates no duplicates on the server.
 */
export async function uploadMessages(
  chat: ServerChat,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<UploadedMessage[]> {
  // Store the thoughts of roles on this device, because the server does not store them.
  persistRoleRecallThoughts(chat.chatId, messages);
  // Upload new messages first, because the server can edit and recall only messages that it has.
  const results = await uploadNewMessages(chat, messages, options);
  const messagesById = new Map(messages.map((message) => [message.id, message]));
  const uploads = await Promise.all(
    results.map(async (result): Promise<UploadedMessage[]> => {
      const message = messagesById.get(result.clientMessageId);
      if (!message) return [];
      const outcome = await sendRecallOrEdit(chat.cid, message, result.status, options);
      if (outcome === 'unavailable') return [];
      const serverMessageId = result.messageId || undefined;
      return [{ message, serverMessageId, isRejected: outcome === 'rejected' }];
    }),
  );
  return uploads.flat();
}

/**
 * - "done": the server has the current state of the message.
 * - "rejected": the server has refused the message or its change.
 * - "unavailable": the change may succeed later.
 */
type ChangeOutcome = 'done' | 'rejected' | 'unavailable';

/** Sends a recall or an edit separately, because an upload does not change existing messages. */
async function sendRecallOrEdit(
  cid: string,
  message: LocalMessage,
  status: MessageUploadResult['status'],
  options?: ApiRequestOptions,
): Promise<ChangeOutcome> {
  if (status === 'failed') return 'rejected';
  const isRecalledByRole = getRoleRecalledSyncPayload(message) !== null;
  if (isRecalledByRole) {
    const isRecalled = await recallRoleMessageOnServer(cid, message.id, 'SyncService');
    return isRecalled ? 'done' : 'rejected';
  }
  // A message with a `serverMessageId` is only uploaded again if it has changed. The id is missing
  // if the first response was lost, so also check `version`, which is above 1 after an edit.
  const mayBeEdited = Boolean(message.serverMessageId) || (message.version ?? 1) > 1;
  const mayBeOutdatedOnServer = status === 'exists' && mayBeEdited;
  return mayBeOutdatedOnServer ? sendEdit(cid, message, options) : 'done';
}

async function sendEdit(
  cid: string,
  message: LocalMessage,
  options?: ApiRequestOptions,
): Promise<ChangeOutcome> {
  try {
    await editChatApi(cid, message.id, toServerContent(message), options);
    return 'done';
  } catch (error) {
    // If another device has deleted the message on the server, keep the copy on this device, and do
    // not send the edit again.
    if (isRejectedByServer(error, [404])) return 'done';
    return isRejectedByServer(error, PERMANENT_ERROR_STATUSES) ? 'rejected' : 'unavailable';
  }
}
