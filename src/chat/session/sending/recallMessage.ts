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
import { MessageRepository, shouldUseDatabase } from '@/store';
import type { ChatController } from '../ChatController';
import { changeMessageOnDevice } from './changeMessageOnDevice';
import { recallOnServer } from './recallOnServer';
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
    return await recallOnDeviceAndServer(chat, id);
  } finally {
    messageIdsBeingRecalled.delete(id);
  }
}

async function recallOnDeviceAndServer(
  chat: ChatController,
  id: string,
): Promise<MessageRecallResult | null> {
  const isOnline = await isConnected();
  const requested = await findMessage(chat, id);
  if (!requested || chat.session.aborted) return null;
  if (!canRecallOrShowReason(requested, isOnline)) return null;
  const recalledAt = getServerTime();
  // The server can recall only messages that it has.
  await uploadIfNotYetOnServer(chat, requested);

  // Find the message again: moderation may have removed it, or the user may have edited it.
  const message = await findMessage(chat, id);
  if (!message || chat.session.aborted) return null;
  const { recallState } = resolveUserRecallState(chat.latest.getView().messages, id);
  const recalledAction = buildRecalledMessageAction({ message, recallState, recalledAt });
  if (!recalledAction) return null;
  const isRecalled = await replaceAndRecallOnServer(chat, message, JSON.stringify(recalledAction));
  return isRecalled ? { recalledAction, recalledMessageId: id } : null;
}

/**
 * Resolves to false if the server has not confirmed the recall, or if the user has signed out
 * meanwhile.
 */
async function replaceAndRecallOnServer(
  chat: ChatController,
  { id, content }: LocalMessage,
  recalledContent: string,
): Promise<boolean> {
  await changeMessageOnDevice(chat, id, { content: recalledContent, isOnlyHere: true });
  try {
    // If the app closes during this request, the next load of the chat shows whether the server has
    // recalled the message.
    await recallOnServer(chat.chatId, id);
    return !chat.session.aborted;
  } catch (error) {
    if (chat.session.aborted) return false;
    logger.error('Failed to update recalled message on server:', error);
    showErrorToast(error, i18n.t('撤回失败，请稍后重试'));
    // Restore the text on this device only. If the text were uploaded as an edit, it could
    // overwrite a newer text from another device.
    await changeMessageOnDevice(chat, id, { content, isOnlyHere: true });
    return false;
  }
}

function canRecallOrShowReason(message: LocalMessage, isOnline: boolean): boolean {
  if (!isOnline) {
    toast.error(i18n.t('当前网络不可用，无法撤回'));
    return false;
  }
  const { canRecall, reason } = getRecallEligibility(message);
  // The menu offers a recall only if it is possible. The time limit can still pass before the user
  // confirms the recall, so show this reason.
  if (reason === 'expired') toast.error(i18n.t('该消息超过撤回时间，无法撤回'));
  return canRecall;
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

/** Never rejects. If the upload fails, the recall then fails as well, and shows the error. */
async function uploadIfNotYetOnServer(chat: ChatController, message: LocalMessage): Promise<void> {
  if (message.syncStatus === 'synced') return;
  if (isAwaitingModeration(message)) await waitForModeration(chat.chatId);
  await uploadMessage(chat, message);
}
