import { isRefused, type ApiRequestOptions } from '@/core/api';
import { reportError } from '@/core/diagnostics';
import type { LocalMessage } from '@/model';
import type { StatusUpdate } from '../messages/types';
import type { BackendMessage, UploadResult } from './backendMessage';
import { syncMessages } from './chatMessagesApi';
import { convertToBackendMessage } from './conversion';
import { finalizeRoleRecalledMessageSync, isRoleRecalledSyncRecallFailed } from './roleRecall';
import { persistRoleRecallThoughts } from './roleRecallThoughts';
import { sendEdits } from './sendEdits';

/**
 * Sends messages of one chat and answers where each of them stands now. It fails when nothing is
 * known of them, as after a time-out; they can then be sent again, since the server knows those
 * that had arrived by their ids. The same holds for each one that the answer leaves out.
 */
export async function uploadMessages(
  chatId: string,
  cid: string,
  messages: LocalMessage[],
  options?: ApiRequestOptions,
): Promise<StatusUpdate[]> {
  persistRoleRecallThoughts(chatId, messages);
  const { converted, unconvertible } = convertEach(chatId, messages);
  if (!converted.length) return unconvertible;

  // What the server has had goes as an edit: another upload would bring back a message that was
  // deleted on another device.
  const serverIds = new Map(messages.map(({ id, serverMessageId }) => [id, serverMessageId]));
  const isNew = ({ clientMessageId }: BackendMessage) => !serverIds.get(clientMessageId);
  const known = converted
    .filter((message) => !isNew(message))
    .map(({ clientMessageId }): UploadResult => {
      const messageId = serverIds.get(clientMessageId) ?? '';
      return { clientMessageId, messageId, status: 'exists' };
    });
  const answers = [...known, ...(await send(cid, converted.filter(isNew), options))];
  const results = await sendEdits(cid, messages, converted, answers, options);
  const { roleRecalledMessageIds, recalledMessageIds } = await finalizeRoleRecalledMessageSync(
    cid,
    messages,
    results,
    { errorLogLabel: 'SyncService' },
  );
  const syncedAt = Date.now();
  const updates = results.map(({ clientMessageId, messageId, status }): StatusUpdate => {
    const hasFailed =
      status === 'failed' ||
      isRoleRecalledSyncRecallFailed(clientMessageId, roleRecalledMessageIds, recalledMessageIds);
    return {
      messageId: clientMessageId,
      serverMessageId: messageId || undefined,
      ...(hasFailed ? { status: 'failed' } : { status: 'synced', syncedAt }),
    };
  });
  return [...updates, ...unconvertible];
}

/** One message that the server has no form for must not keep the others back. */
function convertEach(chatId: string, messages: LocalMessage[]) {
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

/** A refusal is the answer for a message that went alone; in a batch, one of many is meant. */
async function send(
  cid: string,
  messages: BackendMessage[],
  options?: ApiRequestOptions,
): Promise<UploadResult[]> {
  if (!messages.length) return [];
  try {
    return (await syncMessages(cid, messages, options)).results;
  } catch (error) {
    const [only, ...others] = messages;
    if (!only || others.length || !isRefused(error)) throw error;
    return [{ clientMessageId: only.clientMessageId, messageId: '', status: 'failed' }];
  }
}
