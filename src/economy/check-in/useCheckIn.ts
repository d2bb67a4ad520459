import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { createTaskLock, useAtomValue } from '@/core/state';
import { weeklyCheckInQuery } from './checkInApi';
import { checkInForToday } from './checkInForToday';
import { markTodayAsCheckedIn, todayCheckInQuery } from './todayCheckInQuery';

/** Runs only one check-in at a time, so that a double press has no effect. */
const checkInLock = createTaskLock();

function getStatus(
  today: UseQueryResult,
  weekly: UseQueryResult,
  isNewUser: boolean,
): 'loading' | 'failed' | 'ready' {
  // Only new users see the rewards in `weekly`. While these rewards are loading, the status can
  // already be "ready", because `NewUserRewards` has its own loading indicator.
  if (isNewUser && weekly.isLoadingError) return 'failed';
  if (today.data) return 'ready';
  return today.isError ? 'failed' : 'loading';
}

export function useCheckIn() {
  const today = useQuery(todayCheckInQuery);
  const weekly = useQuery(weeklyCheckInQuery);
  const isCheckingIn = useAtomValue(checkInLock.isRunningAtom);

  const isNewUser = today.data?.estimate?.activityType === 'NEW_USER';

  return {
    status: getStatus(today, weekly, isNewUser),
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
      await checkInLock.run(async () => {
        const isDone = await checkInForToday(isNewUser);
        if (isDone) await markTodayAsCheckedIn();
      });
    },
  };
}
