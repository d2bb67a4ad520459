import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { logger } from '@/core/diagnostics';
import { getTodayCheckin, weeklyCheckinQuery } from './checkInApi';
import { checkInOnce } from './checkInOnce';

/** Where the user stands with the daily check-in, and the way to do it. */
export function useCheckIn() {
  const [activityType, setActivityType] = useState<string>();
  const [isCheckedIn, setIsCheckedIn] = useState(false);
  const [isCheckingIn, setIsCheckingIn] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const [isAnswered, setIsAnswered] = useState(false);
  // A press may come before the state has reached the button.
  const isRunning = useRef(false);
  const weekly = useQuery(weeklyCheckinQuery);

  useEffect(() => {
    // It has failed, and waits for the user.
    if (hasFailed) return undefined;
    let isShown = true;
    getTodayCheckin().then(
      ({ checkin, estimate }) => {
        if (!isShown) return;
        setIsAnswered(true);
        setActivityType(estimate?.activityType);
        // A check-in may have been quicker than this answer.
        setIsCheckedIn((isKnown) => isKnown || !!checkin);
      },
      (error: unknown) => {
        logger.error('检查签到状态失败:', error);
        if (!isShown) return;
        setIsAnswered(true);
        setHasFailed(true);
      },
    );
    return () => {
      isShown = false;
    };
  }, [hasFailed]);

  const isNewUser = activityType === 'NEW_USER';

  async function checkIn(): Promise<void> {
    if (isRunning.current) return;
    isRunning.current = true;
    setIsCheckingIn(true);
    if (await checkInOnce(isNewUser)) setIsCheckedIn(true);
    isRunning.current = false;
    setIsCheckingIn(false);
  }

  return {
    /** The first question has ended, well or not. */
    isAnswered,
    isKnown: activityType !== undefined,
    hasFailed,
    retry: () => setHasFailed(false),
    isNewUser,
    isCheckedIn,
    isCheckingIn,
    weekly: weekly.data,
    isWeeklyLoading: weekly.isPending,
    checkIn,
  };
}
