import { queryOptions, useQuery } from '@tanstack/react-query';
import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import { createExclusiveTask, useAtomValue } from '@/core/state';
import { getTodayCheckin, weeklyCheckinQuery } from './checkInApi';
import { checkInForToday } from './checkInForToday';

async function fetchTodayCheckIn() {
  try {
    const today = await getTodayCheckin();
    if (!today.estimate?.activityType) throw new Error('The response has no activity type');
    return today;
  } catch (error) {
    logger.error('检查签到状态失败:', error);
    throw error;
  }
}

const todayCheckInQuery = queryOptions({
  queryKey: ['getTodayCheckin'],
  queryFn: fetchTodayCheckIn,
  retry: false,
  gcTime: 0,
});

/**
 * Marks today's check-in as done, without a request. Changes only the cached response, which the
 * next fetch replaces. So a screen that stays open overnight can offer the next check-in.
 */
async function markTodayAsCheckedIn(): Promise<void> {
  // A response in flight would overwrite the change below, so cancel its request.
  await queryClient.cancelQueries(todayCheckInQuery);
  const markedToday = queryClient.setQueryData(
    todayCheckInQuery.queryKey,
    (today) => today && { ...today, checkin: today.checkin ?? {} },
  );
  // If nothing is cached, the screen has just been opened, and `cancelQueries` has cancelled its
  // first request. Send the request again.
  if (!markedToday) void queryClient.invalidateQueries(todayCheckInQuery);
}

/** Ignores further presses while a check-in is in progress. */
const checkInTask = createExclusiveTask();

/** Returns the state of the daily check-in, and a function that checks in. */
export function useCheckIn() {
  const today = useQuery(todayCheckInQuery);
  const weekly = useQuery(weeklyCheckinQuery);
  const isCheckingIn = useAtomValue(checkInTask.isRunningAtom);

  const isNewUser = today.data?.estimate?.activityType === 'NEW_USER';
  // New users see only the rewards of their first days. If these rewards cannot be loaded, there is
  // nothing to show.
  const areRewardsMissing = isNewUser && weekly.isLoadingError;
  const getStatus = (): 'loading' | 'failed' | 'ready' => {
    if (areRewardsMissing) return 'failed';
    if (today.data) return 'ready';
    return today.isError ? 'failed' : 'loading';
  };

  return {
    /**
     * "failed" means that today's check-in cannot be shown. `retry` then repeats the failed
     * requests.
     */
    status: getStatus(),
    retry(): void {
      if (today.isError) void today.refetch();
      if (weekly.isError) void weekly.refetch();
    },
    isNewUser,
    isCheckedIn: !!today.data?.checkin,
    isCheckingIn,
    weekly: weekly.data,
    isWeeklyLoading: weekly.isPending,
    async checkIn(): Promise<void> {
      await checkInTask.run(async () => {
        const isDone = await checkInForToday(isNewUser);
        if (isDone) await markTodayAsCheckedIn();
      });
    },
  };
}
