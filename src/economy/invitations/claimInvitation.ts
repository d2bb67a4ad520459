import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { sensorTrack } from '@/core/analytics';
import { mayHaveSucceeded, SERVER_ERROR_TEXT, showErrorToast } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { notifyStorageFull, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { reloadAssets } from '../wallet/reloadAssets';
import { bindInvitation } from './invitationApi';

const INVITATION_CLAIMED_KEY = STORAGE_KEYS.USER_INVITED_CODE_CLAIMED;

/**
 * Returns whether the user has entered a friend's code on this device. Only the server knows about
 * codes that were entered on other devices.
 */
export const isInvitationClaimed = (): boolean =>
  SyncStorage.getItem(INVITATION_CLAIMED_KEY) === 'true';

/**
 * Sends a friend's code, and resolves to the reward in Pirra. If the response was lost, sends the
 * code again. If the server then rejects the code because the first request has succeeded, the
 * increased balance shows the success.
 */
async function redeemCode(inviteCode: string, signal: AbortSignal): Promise<number> {
  const before = await rejectIfAborted(signal, reloadAssets());
  const send = async () => (await bindInvitation({ inviteCode })).inviteeRewardPoints;
  try {
    return await send();
  } catch (error) {
    if (!mayHaveSucceeded(error) || signal.aborted) throw error;
  }
  try {
    return await send();
  } catch (error) {
    const after = await reloadAssets();
    const rewardPoints = before && after ? (after.balance ?? 0) - (before.balance ?? 0) : 0;
    if (rewardPoints > 0) return rewardPoints;
    throw error;
  }
}

/**
 * Redeems a friend's code, and shows the result in a toast. Each user can do this once. Never
 * rejects. Resolves to whether the user has received the reward.
 */
export async function claimInvitation(typedCode: string): Promise<boolean> {
  const inviteCode = typedCode.trim();
  if (!inviteCode) {
    toast.error(i18n.t('请输入邀请码'));
    return false;
  }
  const signal = getSessionSignal();
  let reward: number;
  try {
    reward = await redeemCode(inviteCode, signal);
  } catch (error) {
    logger.error('领取奖励失败:', error);
    if (!signal.aborted) showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
    return false;
  }
  if (signal.aborted) return false;

  // Both users have received their rewards. Errors from here on must not make this look like a
  // failure.
  void reloadAssets();
  sensorTrack.track('invite_code_success', { content_info: { id: inviteCode, type: 'USER' } });
  try {
    SyncStorage.setItem(INVITATION_CLAIMED_KEY, 'true');
  } catch {
    notifyStorageFull();
  }
  const text = i18n.t('成功领取 {{count}} Pirra！', { count: reward });
  toast.success(text, { id: 'claim-reward-toast' });
  return true;
}
