import {
  API_TOAST,
  getShownWords,
  mayHaveHappened,
  QUIETLY,
  tellOnce,
  waitBriefly,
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

/** Today's check-in, also when its answer was lost or another tab was faster. */
async function findToday(): Promise<CheckinRecord | undefined> {
  const today = getTodayCheckin(QUIETLY).catch(() => undefined);
  return (await waitBriefly(today))?.checkin;
}

export const tellDoneToday = (place = { id: 'checkin-toast' }) =>
  void toast.success(i18n.t('今天已签到～'), place);

/** Checks in for today and tells the user what came of it. Answers whether today is done. */
export async function checkInOnce(isNewUser: boolean): Promise<boolean> {
  const signal = getSessionSignal();
  const { queryKey } = weeklyCheckinQuery;
  const expected = getExpectedPoints(queryClient.getQueryData<WeeklyCheckin>(queryKey));

  let paid: CheckinRecord | undefined;
  let isTold = false;
  try {
    paid = (await doCheckin()).checkin;
  } catch (error) {
    if (signal.aborted) return false;
    logger.error('签到失败:', error);
    isTold = !!getShownWords(error);
    const today = await findToday();
    if (signal.aborted) return false;
    if (!today) {
      tellOnce(error, i18n.t('签到失败，请稍后重试'));
      return false;
    }
    // It was this check-in that paid, and only its answer was lost.
    if (mayHaveHappened(error)) paid = today;
  }
  if (signal.aborted) return false;

  // The check-in stands. Whatever fails from here on must not look as if it did not.
  if (paid) {
    const words =
      isNewUser && expected !== undefined
        ? i18n.t('签到成功！获得 {{count}}×2 Pirra', { count: expected })
        : i18n.t('签到成功！获得 {{count}} Pirra', { count: paid.rewardPoints ?? 0 });
    // What the API client has said of a lost answer turned out to be wrong.
    toast.success(words, isTold ? API_TOAST : undefined);
  } else if (!isTold) {
    tellDoneToday(API_TOAST);
  }
  await reloadAssets();
  // Not before: the track goes on to the next day, which nobody is checking in for.
  void queryClient.invalidateQueries(weeklyCheckinQuery);
  return true;
}
