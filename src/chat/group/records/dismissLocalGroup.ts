import { getServerError, isRejectedByServer, mayHaveSucceeded, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { deleteAllChatMessages } from '@/store/sync';
import { cancelGroupRound } from '../rounds/cancelGroupRound';
import { changeGroup, getGroupChatId } from './changeGroup';
import { dismissGroup } from './groupApi';

/**
 * Dismisses a group on the server, and then deletes its messages on this device. Shows failures to
 * the user. Resolves to false if the group was not dismissed or the user has signed out meanwhile.
 */
export async function dismissLocalGroup(groupId: string): Promise<boolean> {
  const group = getGroupById(groupId);
  if (!group) return false;
  if (group.deleted) return true;
  const signal = getSessionSignal();
  try {
    if (group.cid) await dismissOnServer(group.cid, signal);
  } catch (error) {
    if (signal.aborted) return false;
    // Do not dismiss the group on this device only: the next refresh would add it again, without
    // its messages.
    logger.warning('[group] dismissGroup failed', error);
    showErrorToast(error, i18n.t('解散失败，请稍后重试'));
    return false;
  }
  if (signal.aborted) return false;

  const chatId = getGroupChatId(groupId);
  cancelGroupRound(groupId);
  await deleteAllChatMessages(chatId);
  if (signal.aborted) return false;
  clearUnread(groupId);
  changeGroup(groupId, { deleted: true });
  return true;
}

async function dismissOnServer(cid: string, signal: AbortSignal): Promise<void> {
  try {
    await dismissGroup(cid);
  } catch (error) {
    if (isDismissedElsewhere(error)) return;
    if (!mayHaveSucceeded(error) || signal.aborted) throw error;
    // The response was lost. Repeating the request is harmless, and shows whether the first one has
    // succeeded.
    await repeatDismissal(cid);
  }
}

async function repeatDismissal(cid: string): Promise<void> {
  try {
    await dismissGroup(cid);
  } catch (error) {
    if (!isDismissedElsewhere(error)) throw error;
  }
}

const isDismissedElsewhere = (error: unknown): boolean =>
  isRejectedByServer(error, [410]) || getServerError(error).message === 'ConversationNotFound';
