import {
  API_ERROR_TOAST,
  getShownErrorText,
  mayHaveSucceeded,
  showErrorToast,
  waitWithTimeout,
  WITHOUT_ERROR_TOASTS,
} from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import { toast } from '@/platform/toast';
import { reloadAssets } from '../wallet/reloadAssets';
import {
  doCheckin,
  getTodayCheckin,
  weeklyCheckinQuery,
  type CheckinRecord,
  type WeeklyCheckin,
} from './checkInApi';
import { getNextRewardPoints } from './rewardDays';

/**
 * After a failed check-in, fetches today's record to find out whether the server has counted the
 * check-in. Never rejects.
 */
async function fetchTodayRecord(): Promise<CheckinRecord | undefined> {
  const request = getTodayCheckin(WITHOUT_ERROR_TOASTS).catch(() => undefined);
  const today = await waitWithTimeout(request);
  return today?.checkin;
}

export const showAlreadyCheckedInToast = (options = { id: 'checkin-toast' }): void =>
  void toast.success(i18n.t('今天已签到～'), options);

function getCheckInSuccessText(record: CheckinRecord, isNewUser: boolean, expectedPoints?: number) {
  return isNewUser && expectedPoints !== undefined
    ? i18n.t('签到成功！获得 {{count}}×2 Pirra', { count: expectedPoints })
    : i18n.t('签到成功！获得 {{count}} Pirra', { count: record.rewardPoints ?? 0 });
}

/**
 * Checks in for today, and shows the result in a toast. Never rejects. Resolves to whether the user
 * has checked in today. This is also true after a check-in on another device.
 */
export async function checkInForToday(isNewUser: boolean): Promise<boolean> {
  const signal = getSessionSignal();
  const weekly = queryClient.getQueryData<WeeklyCheckin>(weeklyCheckinQuery.queryKey);
  // Read the expected reward before the check-in. Afterwards, the track contains the reward of the
  // next day.
  const expectedPoints = getNextRewardPoints(weekly);

  /**
   * The record of this check-in, for which the user has received the reward. Undefined if the user
   * had already checked in.
   */
  let paidRecord: CheckinRecord | undefined;
  let isErrorShown = false;
  try {
    paidRecord = (await doCheckin()).checkin;
  } catch (error) {
    if (signal.aborted) return false;
    logger.error('签到失败:', error);
    isErrorShown = !!getShownErrorText(error);
    const todayRecord = await fetchTodayRecord();
    if (signal.aborted) return false;
    if (!todayRecord) {
      showErrorToast(error, i18n.t('签到失败，请稍后重试'));
      return false;
    }
    // If only the response was lost, today's record comes from this check-in.
    if (mayHaveSucceeded(error)) paidRecord = todayRecord;
  }
  if (signal.aborted) return false;

  // The user is checked in now. Errors from here on must not make the check-in look like a failure.
  if (paidRecord) {
    const text = getCheckInSuccessText(paidRecord, isNewUser, expectedPoints);
    // If the API client has shown an error toast, replace it, because the check-in has succeeded
    // after all.
    toast.success(text, isErrorShown ? API_ERROR_TOAST : undefined);
  } else if (!isErrorShown) {
    showAlreadyCheckedInToast(API_ERROR_TOAST);
  }
  await reloadAssets();
  // Load the track last. It then highlights the next day, where the busy indicator would appear if
  // the check-in were still in progress.
  void queryClient.invalidateQueries(weeklyCheckinQuery);
  return true;
}
