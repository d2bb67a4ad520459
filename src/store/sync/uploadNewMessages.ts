import { isRejectedByServer, type ApiRequestOptions } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import { syncMessages } from './chatMessagesApi';
import { convertToBackendMessage } from './messageConversion';
import type { BackendMessage, MessageUploadResult, ServerChat } from './serverTypes';

/**
 * Uploads the messages that the server does not have yet, in one request. If the server refuses a
 * request with a single message, the result of this message is "failed". Rejects after all other
 * errors, also if the server refuses several messages. The caller then uploads smaller batches,
 * because some of the messages may be valid.
 */
export async function uploadNewMessages(
  { chatId, cid }: ServerChat,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<MessageUploadResult[]> {
  const results: MessageUploadResult[] = [];
  const newMessages: BackendMessage[] = [];
  for (const message of messages) {
    const { id: clientMessageId, serverMessageId } = message;
    // Check even messages that the server already has, because their edits may be invalid.
    const converted = convertOrReportError(chatId, message);
    if (!converted) {
      results.push(buildFailedResult(clientMessageId));
    } else if (serverMessageId) {
      // Do not upload the message again. That would restore a message that another device has
      // deleted.
      results.push({ clientMessageId, messageId: serverMessageId, status: 'exists' });
    } else {
      newMessages.push(converted);
    }
  }
  const newResults = await uploadInOneRequest(cid, newMessages, options);
  return [...results, ...newResults];
}

const buildFailedResult = (clientMessageId: string): MessageUploadResult => ({
  clientMessageId,
  messageId: '',
  status: 'failed',
});

/** Returns undefined if the message is invalid, so that it does not block the others. */
function convertOrReportError(chatId: string, message: LocalMessage): BackendMessage | undefined {
  try {
    return convertToBackendMessage(chatId, message);
  } catch (error) {
    reportError(error, { module: 'SyncService', operation: 'convert', messageId: message.id });
    return undefined;
  }
}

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
    return [buildFailedResult(firstMessage.clientMessageId)];
  }
}
