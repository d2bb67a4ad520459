import {
  buildRecalledMessageAction,
  getRecallEligibility,
  isUnchecked,
  resolveUserRecallState,
  type RecallReaction,
} from '@/ai';
import { mayHaveHappened, tellOnce } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getCidByChatId } from '@/core/state';
import type { LocalMessage } from '@/model';
import { isConnected } from '@/platform/network';
import { toast } from '@/platform/toast';
import { MessageRepository, shouldUseDatabase } from '@/store';
import { afterOtherRequests, isAlreadyRecalledError, recallChatApi } from '@/store/sync';
import type { OpenChat } from '../OpenChat';
import { changeMessage } from './changeMessage';
import { whenChecked } from './textChecks';
import { uploadMessage } from './uploads';

type Recall = Pick<RecallReaction, 'recalledAction' | 'recalledMessageId'>;

/**
 * Takes back a message of the user, here at once and then on the server. When the server will not
 * have it, the message says again what it said. Answers nothing when it stays.
 */
export async function recallMessage(chat: OpenChat, id: string): Promise<Recall | null> {
  const isOnline = await isConnected();
  const message = await findMessage(chat, id);
  if (!message || chat.session.aborted) return null;
  if (!isOnline) {
    toast.error(i18n.t('当前网络不可用，无法撤回'));
    return null;
  }
  const recalledAt = getServerTime();
  const { canRecall, reason } = getRecallEligibility(message, recalledAt);
  if (reason === 'expired') toast.error(i18n.t('该消息超过撤回时间，无法撤回'));
  const sent = canRecall && (await bringOver(chat, message));
  const { recallState } = resolveUserRecallState(chat.latest.getView().messages, id);
  const recalledAction =
    sent && buildRecalledMessageAction({ message: sent, recallState, recalledAt });
  if (!recalledAction) return null;

  const say = (content: string) => changeMessage(chat, id, { content, isOnlyHere: true });
  await say(JSON.stringify(recalledAction));
  try {
    await afterOtherRequests([id], () => takeBack(chat.chatId, id));
  } catch (error) {
    if (chat.session.aborted) return null;
    logger.error('Failed to update recalled message on server:', error);
    tellOnce(error, i18n.t('撤回失败，请稍后重试'));
    // As an edit, the old words would undo what another device has made of them since.
    await say(sent.content);
    return null;
  }
  return !chat.session.aborted ? { recalledAction, recalledMessageId: id } : null;
}

async function findMessage(chat: OpenChat, id: string): Promise<LocalMessage | null | undefined> {
  const shown = chat.latest.getView().messages.find((message) => message.id === id);
  if (shown || !shouldUseDatabase(chat.chatId)) return shown;
  return MessageRepository.getById(id);
}

/**
 * The server can take back only what it knows, so that a message which is still on its way gets
 * there first. Answers nothing when it has come back to the text field meanwhile.
 */
async function bringOver(
  chat: OpenChat,
  message: LocalMessage,
): Promise<LocalMessage | null | undefined> {
  if (message.syncStatus === 'synced') return message;
  if (isUnchecked(message)) await whenChecked(chat.chatId);
  const checked = await findMessage(chat, message.id);
  if (checked) await uploadMessage(chat, checked);
  return findMessage(chat, message.id);
}

async function takeBack(chatId: string, id: string): Promise<void> {
  const cid = getCidByChatId(chatId);
  if (!cid) throw new Error('Cid is not found');
  const signal = getSessionSignal();
  try {
    await recallChatApi(cid, id).catch((error: unknown) => {
      if (!mayHaveHappened(error) || signal.aborted) throw error;
      // Perhaps only the answer was lost. The server says now whether it is done.
      return recallChatApi(cid, id, { hideError: true });
    });
  } catch (error) {
    if (!isAlreadyRecalledError(error)) throw error;
  }
  if (!shouldUseDatabase(chatId)) return;
  await MessageRepository.updateSyncStatus(id, 'synced', Date.now());
}
