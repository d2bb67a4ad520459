import { showErrorToast } from '@/core/api';
import { getServerTime } from '@/core/api/serverTime';
import { reportError } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { clearUnread } from '@/roles/unread';
import { MessageRepository } from '@/store';
import { clearServerChatMessages, deleteAllChatMessages, deleteMessages } from '@/store/sync';
import { cancelAllPendingReplies } from '../../session/replies/pendingReplies';
import { clearMessagesOnOpenScreens } from '../../settings/clear/stopRepliesAndClearOpenScreens';
import { getGroupChatId, updateGroup } from '../records/updateGroup';
import { cancelGroupRound } from '../rounds/cancelGroupRound';

/** A safe upper bound for the number of replies that arrive while the server clears the chat. */
const MAX_LATE_REPLIES = 100;

/**
 * Deletes all messages of a group on the server, and then on this device. Shows failures to the
 * user. Resolves to false if the messages were not deleted or the user has signed out meanwhile.
 *
 * A dialog must cover the chat until the promise resolves. Otherwise, messages that the user writes
 * in the meantime would be lost.
 */
export async function clearGroupHistory(groupId: string): Promise<boolean> {
  const group = getGroupById(groupId);
  if (!group) return false;
  const signal = getSessionSignal();
  const chatId = getGroupChatId(groupId);
  try {
    const clearMessagesTs = await clearHistoryOnServer(group.cid);
    if (signal.aborted) return false;
    clearOpenScreens(groupId, chatId, clearMessagesTs);
    await deleteStoredMessages(chatId, clearMessagesTs);
    return !signal.aborted;
  } catch (error) {
    if (signal.aborted) return false;
    reportError(error, { module: 'group', operation: 'clearGroupHistory' });
    showErrorToast(error, i18n.t('清空聊天记录失败，请稍后重试'));
    return false;
  }
}

/**
 * Deletes the messages on the server. Resolves to the time of the deletion: on all devices,
 * messages from before that time count as deleted.
 */
async function clearHistoryOnServer(cid: string): Promise<number> {
  // A group without a server id exists only on this device, so there is nothing to delete on the
  // server.
  if (!cid) return getServerTime();
  const { clearMessagesTs } = await clearServerChatMessages(cid);
  return clearMessagesTs ?? getServerTime();
}

/** Clears the chat and its preview in the list of chats. Does not delete the stored messages. */
function clearOpenScreens(groupId: string, chatId: string, clearMessagesTs: number): void {
  // Cancel replies in progress. Otherwise their messages would be added to the cleared chat.
  cancelGroupRound(groupId);
  cancelAllPendingReplies(chatId);
  clearMessagesOnOpenScreens(chatId);
  clearUnread(groupId);
  updateGroup(groupId, {
    clearMessagesTs,
    updatedAt: Date.now(),
    lastMessage: undefined,
    lastMessageI18n: undefined,
    lastMessageTime: undefined,
    lastMessageRole: undefined,
  });
}

/**
 * Deletes the messages on this device. Replies that have arrived since the server cleared the chat
 * are also deleted on the server.
 */
async function deleteStoredMessages(chatId: string, clearMessagesTs: number): Promise<void> {
  const lateReplies = await MessageRepository.getMessages(chatId, {
    afterTime: clearMessagesTs,
    limit: MAX_LATE_REPLIES,
  });
  // This never rejects: messages that cannot be deleted stay in the database.
  await deleteAllChatMessages(chatId);
  // Call this after `deleteAllChatMessages`, which also removes queued deletions of the chat.
  void deleteMessages(
    chatId,
    lateReplies.map(({ id }) => id),
  );
  // Store the time at which the chat was cleared. This hides older messages that could not be
  // deleted, or that another device uploads later.
  await MessageRepository.updateSyncMeta(chatId, { clearMessagesTs, lastSyncedAt: Date.now() });
}
