import { mayServerHaveProcessedRequest, waitWithTimeout, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { queryClient } from '@/core/query';
import { reloadBalance } from '../wallet/reloadBalance';
import {
  doCheckin,
  getTodayCheckin,
  weeklyCheckInQuery,
  type CheckInRecord,
  type WeeklyCheckInProgress,
} from './checkInApi';
import { showCheckInFailure, showNoRewardToast, showRewardToast } from './checkInToasts';
import { getNextRewardPoints } from './rewardDays';

type CheckInOutcome =
  | { kind: 'rewarded'; record: CheckInRecord }
  /**
   * The user is checked in, but there is no reward to show. Usually, the user has already received
   * the reward on another device, and `refusal` is the server's error about the second check-in.
   */
  | { kind: 'checkedInWithoutReward'; refusal?: unknown }
  | { kind: 'failed'; error: unknown };

/**
 * Sends the check-in. If the request fails, finds out whether the server has counted the check-in.
 * Never rejects.
 */
async function sendCheckIn(signal: AbortSignal): Promise<CheckInOutcome> {
  try {
    const { checkin } = await doCheckin();
    return checkin ? { kind: 'rewarded', record: checkin } : { kind: 'checkedInWithoutReward' };
  } catch (error) {
    if (signal.aborted) return { kind: 'failed', error };
    logger.error('签到失败:', error);
    const request = getTodayCheckin(WITHOUT_ERROR_TOASTS).catch(() => undefined);
    const today = await waitWithTimeout(request);
    if (!today?.checkin) return { kind: 'failed', error };
    return mayServerHaveProcessedRequest(error)
      ? { kind: 'rewarded', record: today.checkin }
      : { kind: 'checkedInWithoutReward', refusal: error };
  }
}

/**
 * Checks in for today, and shows the result in a toast. Never rejects. Resolves to whether the user
 * has checked in today. This is also true after a check-in on another device.
 */
export async function checkInForToday(isNewUser: boolean): Promise<boolean> {
  const signal = getSessionSignal();
  const weekly = queryClient.getQueryData<WeeklyCheckInProgress>(weeklyCheckInQuery.queryKey);
  // Read the reward before the check-in. Afterwards, the next reward is that of the following day.
  const announcedPoints = isNewUser ? getNextRewardPoints(weekly) : undefined;

  const outcome = await sendCheckIn(signal);
  if (signal.aborted) return false;
  switch (outcome.kind) {
    case 'failed':
      showCheckInFailure(outcome.error);
      return false;
    case 'checkedInWithoutReward':
      showNoRewardToast(outcome.refusal);
      break;
    case 'rewarded':
      showRewardToast(outcome.record.rewardPoints, announcedPoints);
  }

  // `reloadBalance` never rejects, so the check-in counts even if the balance cannot be loaded.
  await reloadBalance();
  // Reload the rewards last. Otherwise, the screen would already show tomorrow's reward while the
  // busy indicator is still visible.
  void queryClient.invalidateQueries(weeklyCheckInQuery);
  return true;
}
