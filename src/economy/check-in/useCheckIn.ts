import { useQuery } from '@tanstack/react-query';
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

const todayCheckInQuery = { queryKey: ['getTodayCheckin'], queryFn: fetchTodayCheckIn };

/**
 * Marks today's check-in as done in the cache. The next fetch replaces this mark, so that a screen
 * that stays open overnight offers the next check-in.
 */
async function markCheckedIn(): Promise<void> {
  // Cancel a request that is in flight, because its response would remove the mark.
  await queryClient.cancelQueries(todayCheckInQuery);
  const markedToday = queryClient.setQueryData<Awaited<ReturnType<typeof fetchTodayCheckIn>>>(
    todayCheckInQuery.queryKey,
    (today) => today && { ...today, checkin: today.checkin ?? {} },
  );
  // If the cache is empty, the user has just reopened the screen, and its request was cancelled
  // above. Send the request again.
  if (!markedToday) void queryClient.invalidateQueries(todayCheckInQuery);
}

/** Ignores further presses while a check-in is in progress. */
const checkInTask = createExclusiveTask();

/** The state of the daily check-in, and a function that checks in. */
export function useCheckIn() {
  const today = useQuery({ ...todayCheckInQuery, retry: false, gcTime: 0 });
  const weekly = useQuery(weeklyCheckinQuery);
  const isCheckingIn = useAtomValue(checkInTask.isRunningAtom);

  const isNewUser = today.data?.estimate?.activityType === 'NEW_USER';
  // New users see only the track of their first days. Without the rewards, the track cannot be
  // shown.
  const isTrackMissing = isNewUser && weekly.isLoadingError;

  return {
    /** Whether the first request for today's check-in has ended, with or without success. */
    isFetched: !today.isPending,
    isKnown: !!today.data && !isTrackMissing,
    hasFailed: today.isError || isTrackMissing,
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
        if (isDone) await markCheckedIn();
      });
    },
  };
}
