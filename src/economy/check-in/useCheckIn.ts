import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { queryClient } from '@/core/query';
import { getTodayCheckin, weeklyCheckinQuery } from './checkInApi';
import { checkInOnce } from './checkInOnce';

async function readToday() {
  try {
    const today = await getTodayCheckin();
    if (!today.estimate?.activityType) throw new Error('The answer names no track');
    return today;
  } catch (error) {
    logger.error('检查签到状态失败:', error);
    throw error;
  }
}

const todayQuery = { queryKey: ['getTodayCheckin'], queryFn: readToday };

/** Only until the next look, since the page may stay open until tomorrow. */
async function noteCheckIn(): Promise<void> {
  // A check-in may be quicker than the answer about today.
  await queryClient.cancelQueries(todayQuery);
  const noted = queryClient.setQueryData<Awaited<ReturnType<typeof readToday>>>(
    todayQuery.queryKey,
    (today) => today && { ...today, checkin: today.checkin ?? {} },
  );
  // The page was left meanwhile. If it is open again, it has to ask once more.
  if (!noted) void queryClient.invalidateQueries(todayQuery);
}

/** Where the user stands with the daily check-in, and the way to do it. */
export function useCheckIn() {
  const today = useQuery({ ...todayQuery, retry: false, gcTime: 0 });
  const weekly = useQuery(weeklyCheckinQuery);
  const [isCheckingIn, setIsCheckingIn] = useState(false);
  // A press may come before the state has reached the button.
  const isRunning = useRef(false);

  const isNewUser = today.data?.estimate?.activityType === 'NEW_USER';
  // The newcomers' days are all that they see.
  const hasNoDays = isNewUser && weekly.isLoadingError;

  async function checkIn(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsCheckingIn(true);
    if (await checkInOnce(isNewUser)) await noteCheckIn();
    isRunning.current = false;
    setIsCheckingIn(false);
  }

  return {
    /** The first question has ended, well or not. */
    isAnswered: !today.isPending,
    isKnown: !!today.data && !hasNoDays,
    hasFailed: today.isError || hasNoDays,
    retry() {
      if (today.isError) void today.refetch();
      if (weekly.isError) void weekly.refetch();
    },
    isNewUser,
    isCheckedIn: !!today.data?.checkin,
    isCheckingIn,
    weekly: weekly.data,
    isWeeklyLoading: weekly.isPending,
    checkIn,
  };
}
