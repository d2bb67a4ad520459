import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { addToBalance } from './balance';
import { toDateString } from './days';

const DAILY_CHECK_IN_TYPE = 'daily';

/**
 * The rewards for a user's first seven check-ins, before they are doubled. Their sum must stay 617,
 * because the app promises "617×2" to new users.
 */
const NEWCOMER_POINTS = [60, 66, 70, 75, 80, 100, 166];
const DAILY_POINTS = 80;

export const createDailyCheckInRoutes = (context: BackendContext): Route[] => {
  const { db, now } = context;

  const readCheckInDays = (userId: string) =>
    db
      .prepare('SELECT day FROM check_ins WHERE user_id = ? AND campaign = ? ORDER BY day')
      .pluck()
      .all(userId, DAILY_CHECK_IN_TYPE) as string[];

  /** Returns the reward for a check-in. The user's first seven check-ins have higher rewards. */
  const getReward = (checkInIndex: number) => {
    const points = NEWCOMER_POINTS[checkInIndex];
    return points ? points * 2 : DAILY_POINTS;
  };

  return [
    createAuthenticatedRoute('GET', '/v1/campaign/checkin/today', ({ userId }) => {
      const days = readCheckInDays(userId);
      const checkInIndex = days.indexOf(toDateString(now()));
      const isNewcomer = days.length < NEWCOMER_POINTS.length;
      return {
        checkin:
          checkInIndex >= 0
            ? { day: days[checkInIndex], rewardPoints: getReward(checkInIndex) }
            : undefined,
        estimate: { activityType: isNewcomer ? 'NEW_USER' : 'DAILY' },
      };
    }),
    createAuthenticatedRoute('GET', '/v1/campaign/checkin/weekly', ({ userId }) => ({
      completedCheckins: Math.min(readCheckInDays(userId).length, NEWCOMER_POINTS.length),
      rewardDetails: NEWCOMER_POINTS.map((basePoints, index) => ({
        days: index + 1,
        basePoints,
        bonusPoints: 0,
      })),
    })),
    createAuthenticatedRoute('POST', '/v1/campaign/checkin/', ({ userId }) => {
      const day = toDateString(now());
      const days = readCheckInDays(userId);
      if (days.includes(day)) {
        throw new ApiError(400, 'AlreadyCheckedIn', { toast: 'alreadyCheckedIn' });
      }
      const rewardPoints = getReward(days.length);
      db.transaction(() => {
        db.prepare('INSERT INTO check_ins (user_id, campaign, day) VALUES (?, ?, ?)').run(
          userId,
          DAILY_CHECK_IN_TYPE,
          day,
        );
        addToBalance(context, userId, '签到奖励', rewardPoints);
      })();
      return { checkin: { day, rewardPoints } };
    }),
  ];
};
