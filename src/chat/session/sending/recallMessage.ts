import {
  buildRecalledMessageAction,
  getRecallEligibility,
  isAwaitingModeration,
  resolveUserRecallState,
  type MessageRecalledByUserEvent,
} from '@/ai';
import { showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { i18n } from '@/core/i18n';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import type { ChatController } from '../ChatController';
import { changeMessageOnDevice } from './changeMessageOnDevice';
import { recallOnServer } from './recallOnServer';
import { readStoredMessages } from './storeMessages';
import { waitForModeration } from './textModeration';
import { uploadMessage } from './uploadMessage';

type MessageRecallResult = Pick<MessageRecalledByUserEvent, 'recalledAction' | 'recalledMessageId'>;

const messageIdsBeingRecalled = new Set<string>();

/**
 * Resolves to null if the message was not recalled, or if the user has signed out meanwhile. Never
 * rejects. Callers need not show errors.
 */
export async function recallMessage(
  chat: ChatController,
  id: string,
): Promise<MessageRecallResult | null> {
  if (messageIdsBeingRecalled.has(id)) return null;
  messageIdsBeingRecalled.add(id);
  try {
    const recalledAt = getServerTime();
    const canRecall = await checkAndUpload(chat, id);
    return canRecall ? await recallOnDeviceAndServer(chat, id, recalledAt) : null;
  } finally {
    messageIdsBeingRecalled.delete(id);
  }
}

/**
 * Resolves to whether the message can be recalled, and shows the reason if not. Uploads the message
 * if necessary, because the server can recall only messages that it has.
 */
async function checkAndUpload(chat: ChatController, id: string): Promise<boolean> {
  const isOnline = await isConnected();
  const message = await findMessage(chat, id);
  if (!message || chat.session.aborted) return false;
  if (!isOnline) {
    toast.error(i18n.t('当前网络不可用，无法撤回'));
    return false;
  }
  const { canRecall, reason } = getRecallEligibility(message);
  // The menu offers a recall only if it is possible. The time limit can still pass before the user
  // confirms the recall, so show this reason.
  if (reason === 'expired') toast.error(i18n.t('该消息超过撤回时间，无法撤回'));
  if (!canRecall) return false;
  if (isAwaitingModeration(message)) await waitForModeration(chat.chatId);
  // Ignore a failed upload, because the recall then fails as well, and shows the error.
  if (message.syncStatus !== 'synced') await uploadMessage(chat, message);
  return true;
}

/** Shows the message as recalled immediately, and restores it if the server does not recall it. */
async function recallOnDeviceAndServer(
  chat: ChatController,
  id: string,
  recalledAt: number,
): Promise<MessageRecallResult | null> {
  // Find the message again: moderation may have removed it, or the user may have edited it.
  const message = await findMessage(chat, id);
  if (!message || chat.session.aborted) return null;
  const { recallState } = resolveUserRecallState(chat.topmost.getView().messages, id);
  const recalledAction = buildRecalledMessageAction({ message, recallState, recalledAt });
  if (!recalledAction) return null;

  // Change the content only on this device, because `recallOnServer` recalls the message on the
  // server. If the recall fails, do not upload the restored text either, because it could overwrite
  // a newer text from another device.
  const replaceContent = (content: string) =>
    changeMessageOnDevice(chat, id, { content, isOnlyHere: true });
  await replaceContent(JSON.stringify(recalledAction));
  try {
    // If the app closes during this request, the next load of the chat shows whether the server has
    // recalled the message.
    await recallOnServer(chat.chatId, id);
  } catch (error) {
    if (chat.session.aborted) return null;
    logger.error('Failed to update recalled message on server:', error);
    showErrorToast(error, i18n.t('撤回失败，请稍后重试'));
    await replaceContent(message.content);
    return null;
  }
  return chat.session.aborted ? null : { recalledAction, recalledMessageId: id };
}

/** Returns the message from the list, or else from the database. Never rejects. */
async function findMessage(chat: ChatController, id: string): Promise<LocalMessage | undefined> {
  const shown = chat.findShownMessage(id);
  if (shown) return shown;
  try {
    const [stored] = await readStoredMessages(chat.chatId, [{ id }]);
    return stored;
  } catch (error) {
    logger.error('Failed to read the message to recall:', error);
    return undefined;
  }
}
