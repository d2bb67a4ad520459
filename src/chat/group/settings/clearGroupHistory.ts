import { tellOnce } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { reportError } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { clearUnread } from '@/roles/unread';
import { MessageRepository } from '@/store';
import { clearServerChatMessages, deleteAllChatMessages } from '@/store/sync';
import { emptyShown } from '../../settings/clear/emptyOpenChat';
import { changeGroup, getGroupChatId } from '../records/changeGroup';
import { cancelGroupRound } from '../rounds/cancelGroupRound';

const tellFailure = (error: unknown): void => {
  reportError(error, { module: 'group', operation: 'clearGroupHistory' });
  tellOnce(error, i18n.t('清空聊天记录失败，请稍后重试'));
};

/**
 * Clears what was said in a group, first on the server and then here, and answers whether it did.
 * The user is told of a failure.
 */
export async function clearGroupHistory(groupId: string): Promise<boolean> {
  const group = getGroupById(groupId);
  if (!group) return false;
  const signal = getSessionSignal();
  let clearMessagesTs: number | undefined;
  try {
    if (group.cid) ({ clearMessagesTs } = await clearServerChatMessages(group.cid));
  } catch (error) {
    if (!signal.aborted) tellFailure(error);
    return false;
  }
  if (signal.aborted) return false;
  clearMessagesTs ??= getServerTime();

  // What is still being said belongs to the talk that ends here.
  const chatId = getGroupChatId(groupId);
  cancelGroupRound(groupId);
  emptyShown(chatId);
  clearUnread(groupId);
  changeGroup(groupId, {
    clearMessagesTs,
    updatedAt: Date.now(),
    lastMessage: undefined,
    lastMessageI18n: undefined,
    lastMessageTime: undefined,
    lastMessageRole: undefined,
  });
  await deleteAllChatMessages(chatId);
  try {
    // It hides what could not be deleted, and what another device still uploads.
    await MessageRepository.updateSyncMeta(chatId, { clearMessagesTs, lastSyncedAt: Date.now() });
  } catch (error) {
    if (!signal.aborted) tellFailure(error);
    return false;
  }
  return !signal.aborted;
}
