import type { Context } from '../context';
import { ApiError, notFound } from '../http/errors';
import { userRoute } from '../http/route';
import type { Route } from '../http/route';
import { credit } from './balance';

const dayMs = 24 * 60 * 60_000;

/** Runs for two weeks from the day on which a user joins, so that everybody can see it. */
const campaign = { key: 'mid-autumn-festival-2026', days: 14, rewards: [20, 30, 100] };

export const limitedCheckInRoutes = (context: Context): Route[] => {
  const { db, now } = context;
  const today = () => new Date(now()).toLocaleDateString('sv');

  function readState(userId: string) {
    const startedAt = db
      .prepare('SELECT created_at FROM users WHERE id = ?')
      .pluck()
      .get(userId) as number;
    const days = db
      .prepare('SELECT day FROM check_ins WHERE user_id = ? AND campaign = ?')
      .pluck()
      .all(userId, campaign.key) as string[];
    const endsAt = startedAt + campaign.days * dayMs;
    const isComplete = days.length >= campaign.rewards.length;
    const checkedInToday = days.includes(today());
    const hasEnded = now() > endsAt;
    return { startedAt, endsAt, days, isComplete, checkedInToday, hasEnded };
  }

  return [
    userRoute('GET', '/v1/campaign/limitedCheckinCampaigns/current', ({ userId }) => {
      const state = readState(userId);
      const window = [state.startedAt, state.endsAt].map((time) => new Date(time).toISOString());
      const item = {
        key: campaign.key,
        sortOrder: 1,
        displayStartAt: window[0],
        displayEndAt: window[1],
        participationStartAt: window[0],
        participationEndAt: window[1],
        participationStatus: state.isComplete ? 'COMPLETED' : 'AVAILABLE',
        checkinMode: 'accumulative',
        canCheckin: !state.isComplete && !state.checkedInToday,
        checkedInToday: state.checkedInToday,
        totalRewardDays: campaign.rewards.length,
        completedDays: state.days.length,
        rewards: campaign.rewards.map((amount, index) => ({
          day: index + 1,
          claimed: index < state.days.length,
          items: [{ type: 'pirra', amount }],
        })),
      };
      return {
        items: state.hasEnded ? [] : [item],
        currentDate: new Date(now()).toISOString(),
      };
    }),
    userRoute('POST', '/v1/campaign/limitedCheckinCampaigns/:key/checkin', ({ params, userId }) => {
      if (params.key !== campaign.key) throw notFound('CampaignNotFound');
      const state = readState(userId);
      if (state.hasEnded) throw new ApiError(400, 'CampaignEnded');
      if (state.isComplete || state.checkedInToday) throw new ApiError(400, 'AlreadyCheckedIn');
      const items = [{ type: 'pirra', amount: campaign.rewards[state.days.length] ?? 0 }];
      db.transaction(() => {
        db.prepare('INSERT INTO check_ins (user_id, campaign, day) VALUES (?, ?, ?)').run(
          userId,
          campaign.key,
          today(),
        );
        credit(context, userId, '签到奖励', items[0]?.amount ?? 0);
      })();
      return { reward: { items }, record: { rewardSnapshot: items } };
    }),
  ];
};
