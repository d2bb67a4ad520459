import { getFailureMessage } from '@/ai/jobs/getFailureMessage';
import { sensorTrack } from '@/core/analytics';
import { mayHaveSucceeded, SERVER_ERROR_TEXT, showErrorToast } from '@/core/api';
import type { AccountBalance } from '@/core/balance';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { notifyStorageFull, STORAGE_KEYS, SyncStorage } from '@/core/state';
import { toast } from '@/platform/toast';
import { reloadBalance } from '../wallet/reloadBalance';
import { bindInvitation } from './invitationApi';

const INVITE_CODE_REDEEMED_KEY = STORAGE_KEYS.USER_INVITED_CODE_CLAIMED;

/**
 * Returns whether the user has entered a friend's code on this device. Only the server knows about
 * codes that were entered on other devices.
 */
export const hasRedeemedInviteCode = (): boolean =>
  SyncStorage.getItem(INVITE_CODE_REDEEMED_KEY) === 'true';

/** Sends a friend's code, and resolves to the reward in Pirra. */
async function requestInviteReward(inviteCode: string): Promise<number> {
  const { inviteeRewardPoints } = await bindInvitation({ inviteCode });
  return inviteeRewardPoints;
}

/**
 * Resolves to the increase of the balance, or to 0 if either balance is unknown. Only a few seconds
 * have passed since `before` was fetched, so the increase is almost certainly the reward for the
 * code.
 */
async function fetchBalanceIncrease(before: AccountBalance | undefined): Promise<number> {
  const after = await reloadBalance();
  return before && after ? (after.balance ?? 0) - (before.balance ?? 0) : 0;
}

/**
 * Sends a code again after the first response was lost. This is safe, because the server rewards
 * each user only once. If the server rejects the code now, but the balance has increased since
 * `before`, the first request has succeeded.
 */
async function requestInviteRewardAgain(
  inviteCode: string,
  before: AccountBalance | undefined,
): Promise<number> {
  try {
    return await requestInviteReward(inviteCode);
  } catch (error) {
    const income = await fetchBalanceIncrease(before);
    if (income <= 0) throw error;
    return income;
  }
}

/**
 * Redeems a friend's code. If the response is lost, sends the code again. Resolves to the reward in
 * Pirra.
 */
async function requestInviteRewardWithRetry(
  inviteCode: string,
  signal: AbortSignal,
): Promise<number> {
  const before = await rejectIfAborted(signal, reloadBalance());
  try {
    return await requestInviteReward(inviteCode);
  } catch (error) {
    const isResponseLost = mayHaveSucceeded(error) && !signal.aborted;
    if (!isResponseLost) throw error;
    return requestInviteRewardAgain(inviteCode, before);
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
    reward = await requestInviteRewardWithRetry(inviteCode, signal);
  } catch (error) {
    logger.error('领取奖励失败:', error);
    if (!signal.aborted) showErrorToast(error, getFailureMessage(error, SERVER_ERROR_TEXT));
    return false;
  }
  if (signal.aborted) return false;

  // Both users have received their rewards, so do not report errors from here on as a failure.
  void reloadBalance();
  sensorTrack.track('invite_code_success', { content_info: { id: inviteCode, type: 'USER' } });
  try {
    SyncStorage.setItem(INVITE_CODE_REDEEMED_KEY, 'true');
  } catch {
    notifyStorageFull();
  }
  const text = i18n.t('成功领取 {{count}} Pirra！', { count: reward });
  toast.success(text, { id: 'claim-reward-toast' });
  return true;
}
