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
import { getExpectedPoints } from './rewardDays';

/**
 * After a failed check-in, fetches today's record to find out whether the check-in has counted
 * after all. Never rejects.
 */
async function fetchTodayRecord(): Promise<CheckinRecord | undefined> {
  const request = getTodayCheckin(WITHOUT_ERROR_TOASTS).catch(() => undefined);
  const today = await waitWithTimeout(request);
  return today?.checkin;
}

export const showAlreadyCheckedIn = (options = { id: 'checkin-toast' }): void =>
  void toast.success(i18n.t('今天已签到～'), options);

function getCheckInSuccessText(record: CheckinRecord, isNewUser: boolean, expectedPoints?: number) {
  return isNewUser && expectedPoints !== undefined
    ? i18n.t('签到成功！获得 {{count}}×2 Pirra', { count: expectedPoints })
    : i18n.t('签到成功！获得 {{count}} Pirra', { count: record.rewardPoints ?? 0 });
}

/**
 * Checks in for today, and shows the user the result. Never rejects. Resolves to whether the user
 * has checked in today, which may also have happened on another device.
 */
export async function checkInForToday(isNewUser: boolean): Promise<boolean> {
  const signal = getSessionSignal();
  const weekly = queryClient.getQueryData<WeeklyCheckin>(weeklyCheckinQuery.queryKey);
  // Read the expected reward now: after the check-in, the track expects the next day.
  const expectedPoints = getExpectedPoints(weekly);

  /** The check-in that has just been paid. Undefined if the user had checked in before. */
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
    // Only the response was lost, so today's record comes from this check-in.
    if (mayHaveSucceeded(error)) paidRecord = todayRecord;
  }
  if (signal.aborted) return false;

  // The check-in has succeeded. Errors from here on must not make it look like a failure.
  if (paidRecord) {
    const text = getCheckInSuccessText(paidRecord, isNewUser, expectedPoints);
    // Replace the error toast of the API client, if there is one, because it was wrong.
    toast.success(text, isErrorShown ? API_ERROR_TOAST : undefined);
  } else if (!isErrorShown) {
    showAlreadyCheckedIn(API_ERROR_TOAST);
  }
  await reloadAssets();
  // Do this last: the reloaded track highlights the next day, which would show the busy indicator.
  void queryClient.invalidateQueries(weeklyCheckinQuery);
  return true;
}
