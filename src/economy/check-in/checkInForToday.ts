import {
  API_ERROR_TOAST,
  getAlreadyShownErrorText,
  mayServerHaveProcessedRequest,
  showErrorToast,
  waitWithTimeout,
  WITHOUT_ERROR_TOASTS,
} from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { reloadBalance } from '../wallet/reloadBalance';
import {
  doCheckin,
  getTodayCheckin,
  weeklyCheckInQuery,
  type CheckInRecord,
  type WeeklyCheckInProgress,
} from './checkInApi';
import { getNextRewardPoints } from './rewardDays';

/**
 * After a failed check-in, fetches today's record to find out whether the server has counted the
 * check-in. Never rejects.
 */
async function fetchTodayCheckInRecord(): Promise<CheckInRecord | undefined> {
  const request = getTodayCheckin(WITHOUT_ERROR_TOASTS).catch(() => undefined);
  const today = await waitWithTimeout(request);
  return today?.checkin;
}

export const showAlreadyCheckedInToast = (options = { id: 'checkin-toast' }): void =>
  void toast.success(i18n.t('今天已签到～'), options);

/**
 * The result of a check-in. `error` is set if the request has failed. The check-in can still be
 * successful, for example if only the response was lost.
 */
type CheckInOutcome =
  | { kind: 'rewarded'; record: CheckInRecord; error?: unknown }
  /**
   * The user is checked in, but there is no reward to show. Usually, the user has already received
   * the reward on another device.
   */
  | { kind: 'checkedInWithoutReward'; error?: unknown }
  | { kind: 'failed'; error: unknown };

/**
 * Sends the check-in. If the request fails, finds out whether the server has counted the check-in.
 */
async function sendCheckIn(signal: AbortSignal): Promise<CheckInOutcome> {
  try {
    const { checkin } = await doCheckin();
    // If the response lacks `checkin`, the reward is unknown, so show only that the user has
    // checked in.
    return checkin ? { kind: 'rewarded', record: checkin } : { kind: 'checkedInWithoutReward' };
  } catch (error) {
    if (signal.aborted) return { kind: 'failed', error };
    logger.error('签到失败:', error);
    const record = await fetchTodayCheckInRecord();
    if (!record) return { kind: 'failed', error };
    // The request has failed, but the user is checked in for today. If the server may have
    // processed the request, show the reward. Otherwise, the user had already checked in, for
    // example on another device.
    return mayServerHaveProcessedRequest(error)
      ? { kind: 'rewarded', record, error }
      : { kind: 'checkedInWithoutReward', error };
  }
}

/**
 * Returns the text about the reward. New users receive twice the announced reward, which the text
 * shows as "60×2" instead of "120".
 */
const getRewardText = (
  record: CheckInRecord,
  isNewUser: boolean,
  announcedPoints?: number,
): string =>
  isNewUser && announcedPoints !== undefined
    ? i18n.t('签到成功！获得 {{count}}×2 Pirra', { count: announcedPoints })
    : i18n.t('签到成功！获得 {{count}} Pirra', { count: record.rewardPoints ?? 0 });

function showCheckInResult(
  outcome: CheckInOutcome,
  isNewUser: boolean,
  announcedPoints: number | undefined,
): void {
  // After a failed request, the API client may have shown an error toast. If the user is checked in
  // for today anyway, replace that toast with the result.
  const toastToReplace = outcome.error ? API_ERROR_TOAST : undefined;
  switch (outcome.kind) {
    case 'failed':
      showErrorToast(outcome.error, i18n.t('签到失败，请稍后重试'));
      break;
    case 'checkedInWithoutReward':
      // If a toast already shows the server's reason for refusing another check-in, do not replace
      // that toast.
      if (!getAlreadyShownErrorText(outcome.error)) showAlreadyCheckedInToast(toastToReplace);
      break;
    case 'rewarded': {
      const text = getRewardText(outcome.record, isNewUser, announcedPoints);
      toast.success(text, toastToReplace);
    }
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
  const announcedPoints = getNextRewardPoints(weekly);

  const outcome = await sendCheckIn(signal);
  if (signal.aborted) return false;
  showCheckInResult(outcome, isNewUser, announcedPoints);
  if (outcome.kind === 'failed') return false;

  // `reloadBalance` never rejects, so the check-in counts even if the balance cannot be loaded.
  await reloadBalance();
  // Reload the rewards last. Otherwise, the screen would already show tomorrow's reward while the
  // busy indicator is still visible.
  void queryClient.invalidateQueries(weeklyCheckInQuery);
  return true;
}
