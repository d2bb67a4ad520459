import { isRefused, mayHaveHappened, readFailure, tellOnce } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { getGroupById } from '@/core/state';
import { clearUnread } from '@/roles/unread/unreadCounts';
import { deleteAllChatMessages } from '@/store/sync';
import { cancelGroupRound } from '../rounds/cancelGroupRound';
import { changeGroup, getGroupChatId } from './changeGroup';
import { dismissGroup } from './groupApi';

/** Another device was quicker. */
const isGone = (error: unknown): boolean =>
  isRefused(error, [410]) || readFailure(error).message === 'ConversationNotFound';

/** Answers how it failed. Of a lost answer it is not known, and a group can be dismissed twice. */
async function dismissOnServer(cid: string): Promise<unknown> {
  const signal = getSessionSignal();
  try {
    await dismissGroup(cid).catch((error: unknown) => {
      if (!mayHaveHappened(error) || signal.aborted) throw error;
      return dismissGroup(cid);
    });
  } catch (error) {
    if (!isGone(error)) return error;
  }
  return undefined;
}

/**
 * Ends a group everywhere, and answers whether it did. A group that the server keeps would come
 * back without what the device had of it, so it stays, and the user is told here.
 */
export async function dismissLocalGroup(groupId: string): Promise<boolean> {
  const group = getGroupById(groupId);
  if (!group) return false;
  if (group.deleted) return true;
  const signal = getSessionSignal();
  const failure = group.cid && (await dismissOnServer(group.cid));
  if (signal.aborted) return false;
  if (failure) {
    logger.warning('[group] dismissGroup failed', failure);
    tellOnce(failure, i18n.t('解散失败，请稍后重试'));
    return false;
  }
  cancelGroupRound(groupId);
  await deleteAllChatMessages(getGroupChatId(groupId));
  if (signal.aborted) return false;
  clearUnread(groupId);
  changeGroup(groupId, { deleted: true });
  return true;
}
