import { FINAL_ANSWERS, isRefused, type ApiRequestOptions } from '@/core/api';
import type { LocalMessage } from '@/model';
import type { BackendMessage, UploadResult } from './backendMessage';
import { editChatApi } from './chatMessagesApi';
import { getRoleRecalledSyncPayload } from './roleRecall';

/**
 * The server leaves a message that it has as it is. What was changed on the device since its
 * first upload follows as an edit. A message whose edit got no answer has no result: it goes again.
 */
export async function sendEdits(
  cid: string,
  messages: LocalMessage[],
  converted: BackendMessage[],
  results: UploadResult[],
  options?: ApiRequestOptions,
): Promise<UploadResult[]> {
  const changedIds = new Set(messages.filter(hasChanged).map(({ id }) => id));
  const contents = new Map(
    converted.map(({ clientMessageId, content }) => [clientMessageId, content]),
  );
  const settled = results.map(async (result): Promise<UploadResult[]> => {
    const { clientMessageId: id, status } = result;
    const content = contents.get(id);
    if (status !== 'exists' || !changedIds.has(id) || !content) return [result];
    try {
      await editChatApi(cid, id, content, options);
      return [result];
    } catch (error) {
      // Another device has deleted the message, which stays as it is here.
      if (isRefused(error, [404])) return [result];
      return isRefused(error, FINAL_ANSWERS) ? [{ ...result, status: 'failed' }] : [];
    }
  });
  return (await Promise.all(settled)).flat();
}

const hasChanged = (message: LocalMessage): boolean =>
  ((message.version ?? 1) > 1 || Boolean(message.serverMessageId)) &&
  !getRoleRecalledSyncPayload(message);
