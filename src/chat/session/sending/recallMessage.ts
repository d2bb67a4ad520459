import {
  buildRecalledMessageAction,
  getRecallEligibility,
  isAwaitingModeration,
  resolveUserRecallState,
  type MessageRecalledByUserEvent,
} from '@/ai';
import { mayServerHaveProcessedRequest, showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { isAlreadyRecalledError, recallChatApi, runRequestWithMessageLocks } from '@/store/sync';
import type { ChatController } from '../ChatController';
import { changeMessageOnDevice } from './changeMessageOnDevice';
import { waitForModeration } from './textModeration';
import { uploadMessage } from './uploads';

type MessageRecallResult = Pick<MessageRecalledByUserEvent, 'recalledAction' | 'recalledMessageId'>;

const messageIdsBeingRecalled = new Set<string>();

/**
 * Recalls a message of the user:
 * 1. Uploads the message if necessary, because the server can recall only messages that it has.
 * 2. Replaces the message on this device with a notice.
 * 3. Recalls the message on the server. If this fails, undoes step 2.
 *
 * Resolves to null if this call has not recalled the message, or if the user has signed out. Shows
 * an error only if there is no network, the message is too old, or step 3 has failed. Never
 * rejects.
 */
export async function recallMessage(
  chat: ChatController,
  id: string,
): Promise<MessageRecallResult | null> {
  if (messageIdsBeingRecalled.has(id)) return null;
  messageIdsBeingRecalled.add(id);
  try {
    return await recallOnDeviceAndServer(chat, id);
  } finally {
    messageIdsBeingRecalled.delete(id);
  }
}

async function recallOnDeviceAndServer(
  chat: ChatController,
  id: string,
): Promise<MessageRecallResult | null> {
  const requested = await findRecallableMessage(chat, id);
  if (!requested) return null;
  const recalledAt = getServerTime();
  await uploadMessageIfNotYetOnServer(chat, requested);
  // Find the message again: moderation may have removed it, or the user may have edited it.
  const message = await findMessage(chat, id);
  if (!message) return null;
  const { recallState } = resolveUserRecallState(chat.latest.getView().messages, id);
  const recalledAction = buildRecalledMessageAction({ message, recallState, recalledAt });
  if (!recalledAction) return null;

  const setContent = (content: string) =>
    changeMessageOnDevice(chat, id, { content, isOnlyHere: true });
  await setContent(JSON.stringify(recalledAction));
  // If the app closes during this request, it is unknown whether the server has recalled the
  // message. The next load of the chat then shows the server's version.
  try {
    await runRequestWithMessageLocks([id], () => recallOnServer(chat.chatId, id));
  } catch (error) {
    if (chat.session.aborted) return null;
    logger.error('Failed to update recalled message on server:', error);
    showErrorToast(error, i18n.t('撤回失败，请稍后重试'));
    // Restore the text on this device only. If the text were uploaded as an edit, it could
    // overwrite a newer text from another device.
    await setContent(message.content);
    return null;
  }
  return chat.session.aborted ? null : { recalledAction, recalledMessageId: id };
}

/**
 * Returns the message if it can be recalled now. If there is no network, or the message is too old,
 * tells the user so.
 */
async function findRecallableMessage(
  chat: ChatController,
  id: string,
): Promise<LocalMessage | undefined> {
  const isOnline = await isConnected();
  const message = await findMessage(chat, id);
  if (!message || chat.session.aborted) return undefined;
  if (!isOnline) {
    toast.error(i18n.t('当前网络不可用，无法撤回'));
    return undefined;
  }
  const { canRecall, reason } = getRecallEligibility(message);
  if (reason === 'expired') toast.error(i18n.t('该消息超过撤回时间，无法撤回'));
  return canRecall ? message : undefined;
}

/** Returns the message from the list, or else from the database. Never rejects. */
async function findMessage(chat: ChatController, id: string): Promise<LocalMessage | undefined> {
  const shown = chat.latest.getView().messages.find((message) => message.id === id);
  if (shown || !shouldUseDatabase(chat.chatId)) return shown;
  try {
    const stored = await MessageRepository.getById(id);
    return stored ?? undefined;
  } catch (error) {
    logger.error('Failed to read the message to recall:', error);
    return undefined;
  }
}

/**
 * Uploads the message if the server does not have it yet. If the message is still being moderated,
 * first waits for the result. Ignores a failed upload, because the recall then fails and shows the
 * error. Never rejects.
 */
async function uploadMessageIfNotYetOnServer(
  chat: ChatController,
  message: LocalMessage,
): Promise<void> {
  if (message.syncStatus === 'synced') return;
  if (isAwaitingModeration(message)) await waitForModeration(chat.chatId);
  await uploadMessage(chat, message);
}

/** Recalls a message on the server. Rejects if the server has not confirmed the recall. */
async function recallOnServer(chatId: string, id: string): Promise<void> {
  const cid = getCidByChatId(chatId);
  if (!cid) throw new Error('Cid is not found');
  const signal = getSessionSignal();
  try {
    await ensureRecalledOnServer(cid, id);
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    // The response was lost, so the message may already be recalled. Repeat the request to find
    // out. A second recall does no harm.
    await ensureRecalledOnServer(cid, id, { hideError: true });
  }
  if (!shouldUseDatabase(chatId)) return;
  // The message is recalled even if the database fails, so do not reject.
  await MessageRepository.updateSyncStatus(id, 'synced', Date.now()).catch((error: unknown) =>
    logger.error('Failed to mark the recalled message as uploaded:', error),
  );
}

/** Recalls a message on the server. Also resolves if the server has already recalled it. */
async function ensureRecalledOnServer(
  cid: string,
  id: string,
  options?: { hideError: boolean },
): Promise<void> {
  try {
    await recallChatApi(cid, id, options);
  } catch (error) {
    if (!isAlreadyRecalledError(error)) throw error;
  }
}
