import type { CheckinReward, WeeklyCheckInProgress } from './checkInApi';

export type CheckInStatus = 'completed' | 'incompleted' | 'next';

export interface RewardDay {
  day: number;
  points: number;
  status: CheckInStatus;
  isLast: boolean;
}

const getTotalPoints = ({ basePoints, bonusPoints }: CheckinReward) => basePoints + bonusPoints;

export function toRewardDays(weekly?: WeeklyCheckInProgress): RewardDay[] {
  const { completedCheckins = 0, rewardDetails = [] } = weekly ?? {};
  const getStatus = (day: number): CheckInStatus => {
    if (completedCheckins >= day) return 'completed';
    return completedCheckins + 1 === day ? 'next' : 'incompleted';
  };
  return rewardDetails.map((reward) => ({
    day: reward.days,
    points: getTotalPoints(reward),
    status: getStatus(reward.days),
    isLast: reward.days === rewardDetails.length,
  }));
}

/**
 * Returns how much Pirra (the in-app currency) the user gets for the next check-in. Use the result
 * only for new users, because `weekly` contains the rewards for a new user's first days.
 */
export function getNextRewardPoints(weekly?: WeeklyCheckInProgress): number | undefined {
  const nextDay = (weekly?.completedCheckins ?? 0) + 1;
  const reward = weekly?.rewardDetails?.find(({ days }) => days === nextDay);
  return reward && getTotalPoints(reward);
}
