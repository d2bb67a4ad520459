import {
  getServerError,
  isRejectedByServer,
  mayServerHaveProcessedRequest,
  showErrorToast,
} from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { deleteAllChatMessages } from '@/store/sync';
import { cancelGroupRound } from '../rounds/cancelGroupRound';
import { getGroupChatId, updateGroup } from './updateGroup';
import { dismissGroup } from './groupApi';

/**
 * Deletes a group with its messages, first on the server and then on this device. Shows failures to
 * the user. Resolves to false if the group was not deleted or the user has signed out meanwhile.
 * Never rejects.
 */
export async function deleteGroupOnServerAndDevice(groupId: string): Promise<boolean> {
  const group = getGroupById(groupId);
  if (!group) return false;
  if (group.deleted) return true;
  const signal = getSessionSignal();
  try {
    if (group.cid) await deleteGroupOnServerWithRetry(group.cid, signal);
  } catch (error) {
    if (signal.aborted) return false;
    // Keep the group on this device if the server has not deleted it. Otherwise, the next refresh
    // would show the group again, without its messages.
    logger.warning('[group] delete group failed', error);
    showErrorToast(error, i18n.t('解散失败，请稍后重试'));
    return false;
  }
  if (signal.aborted) return false;

  // Hide the group before its messages are deleted. Otherwise, an empty group would remain if the
  // app closed meanwhile.
  updateGroup(groupId, { deleted: true });
  clearUnread(groupId);
  cancelGroupRound(groupId);
  // `deleteAllChatMessages` never rejects. Messages that it could not delete do no harm, since the
  // group is hidden.
  await deleteAllChatMessages(getGroupChatId(groupId));
  return !signal.aborted;
}

async function deleteGroupOnServerWithRetry(cid: string, signal: AbortSignal): Promise<void> {
  try {
    await deleteGroupOnServerIfExists(cid);
  } catch (error) {
    if (!mayServerHaveProcessedRequest(error) || signal.aborted) throw error;
    // The response was lost, so the group may already be deleted. Repeat the request to find out.
    // A second request does no harm.
    await deleteGroupOnServerIfExists(cid);
  }
}

/** Deletes a group. Also resolves if the server does not have the group any more. */
async function deleteGroupOnServerIfExists(cid: string): Promise<void> {
  try {
    await dismissGroup(cid);
  } catch (error) {
    if (!isGroupGoneError(error)) throw error;
  }
}

const isGroupGoneError = (error: unknown): boolean =>
  isRejectedByServer(error, [410]) || getServerError(error).message === 'ConversationNotFound';
