import { sensorTrack } from '@/core/analytics';
import { mayServerHaveProcessedRequest } from '@/core/api';
import type { AccountBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { showFailureReason } from '../showFailureReason';
import { reloadBalance } from '../wallet/reloadBalance';
import { bindInvitation } from './invitationApi';

const INVITE_CODE_REDEEMED_KEY = STORAGE_KEYS.USER_INVITED_CODE_CLAIMED;

/**
 * Returns whether the user has entered a friend's code on this device. Only the server knows about
 * codes that were entered on other devices.
 */
export const hasRedeemedInviteCode = (): boolean =>
  SyncStorage.getItem(INVITE_CODE_REDEEMED_KEY) === 'true';

/**
 * Resolves to how much the balance has increased since `before`. Directly after the app has sent an
 * invite code, the increase is almost certainly the reward.
 */
async function findBalanceIncrease(
  before: AccountBalance | undefined,
): Promise<number | undefined> {
  const after = await reloadBalance();
  if (!before || !after) return undefined;
  const increase = (after.balance ?? 0) - (before.balance ?? 0);
  return increase > 0 ? increase : undefined;
}

/**
 * Redeems a friend's code, and resolves to the reward in Pirra. If the response is lost, sends the
 * code again. This is safe, because the server rewards each user only once.
 */
async function redeemOnServer(inviteCode: string, signal: AbortSignal): Promise<number> {
  const balanceBefore = await rejectIfAborted(signal, reloadBalance());
  try {
    return (await bindInvitation({ inviteCode })).inviteeRewardPoints;
  } catch (error) {
    throwIfAborted(signal);
    if (!mayServerHaveProcessedRequest(error)) throw error;
  }

  try {
    return (await bindInvitation({ inviteCode })).inviteeRewardPoints;
  } catch (error) {
    throwIfAborted(signal);
    // If the first request succeeded and only its response was lost, the server rejects this retry.
    // The balance has then already increased by the reward.
    const reward = await findBalanceIncrease(balanceBefore);
    if (reward === undefined) throw error;
    return reward;
  }
}

/**
 * Redeems a friend's code, and shows the result in a toast. Each user can do this once. Never
 * rejects. Resolves to whether the user has received the reward.
 */
export async function redeemInviteCode(typedCode: string): Promise<boolean> {
  const inviteCode = typedCode.trim();
  if (!inviteCode) {
    toast.error(i18n.t('请输入邀请码'));
    return false;
  }
  const signal = getSessionSignal();
  let reward: number;
  try {
    reward = await redeemOnServer(inviteCode, signal);
  } catch (error) {
    logger.error('领取奖励失败:', error);
    if (!signal.aborted) showFailureReason(error);
    return false;
  }
  if (signal.aborted) return false;

  // Both users have received their rewards, so do not report errors from here on as a failure.
  void reloadBalance();
  sensorTrack.track('invite_code_success', { content_info: { id: inviteCode, type: 'USER' } });
  SyncStorage.trySetItem(INVITE_CODE_REDEEMED_KEY, 'true');
  const text = i18n.t('成功领取 {{count}} Pirra！', { count: reward });
  toast.success(text, { id: 'claim-reward-toast' });
  return true;
}
