import type { BackendContext } from '../context';
import { ApiError } from '../http/errors';
import { createAuthenticatedRoute } from '../http/route';
import type { Route } from '../http/route';
import { storeItems, toStoreItem } from '../store/items';
import { addExpiringBalance } from './balance';
import { getEndOfDay, toDateString } from './days';

const DAY_MS = 24 * 60 * 60_000;

const chatBubbleStyleReward = toStoreItem(
  storeItems.find(({ code }) => code === 'mid-autumn-festival')!,
);

interface DailyCheckInReward {
  type: 'pirra' | 'chat_bubble';
  amount?: number;
  itemId?: string;
}

/**
 * The Mid-Autumn campaign. It begins for each user when they sign up, not on a fixed date, so that
 * every new user can see it.
 */
const campaign = {
  key: 'mid-autumn-festival-2026',
  days: 14,
  rewards: [
    [{ type: 'pirra', amount: 20 }],
    [{ type: 'pirra', amount: 30 }],
    [
      { type: 'pirra', amount: 100 },
      { type: 'chat_bubble', itemId: chatBubbleStyleReward.id },
    ],
  ] satisfies DailyCheckInReward[][] as DailyCheckInReward[][],
};

export const createLimitedTimeCheckInRoutes = (context: BackendContext): Route[] => {
  const { db, now } = context;

  function readState(userId: string) {
    const startedAt = db
      .prepare('SELECT created_at FROM users WHERE id = ?')
      .pluck()
      .get(userId) as number;
    const days = db
      .prepare('SELECT day FROM check_ins WHERE user_id = ? AND campaign = ?')
      .pluck()
      .all(userId, campaign.key) as string[];
    const endsAt = startedAt + campaign.days * DAY_MS;
    const isComplete = days.length >= campaign.rewards.length;
    const checkedInToday = days.includes(toDateString(now()));
    const hasEnded = now() > endsAt;
    return { startedAt, endsAt, days, isComplete, checkedInToday, hasEnded };
  }

  return [
    createAuthenticatedRoute(
      'GET',
      '/v1/campaign/limitedCheckinCampaigns/current',
      ({ userId }) => {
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
          rewards: campaign.rewards.map((items, index) => ({
            day: index + 1,
            claimed: index < state.days.length,
            items,
          })),
        };
        return {
          items: state.hasEnded ? [] : [item],
          currentDate: new Date(now()).toISOString(),
        };
      },
    ),
    createAuthenticatedRoute(
      'POST',
      '/v1/campaign/limitedCheckinCampaigns/:key/checkin',
      ({ params, userId }) => {
        const state = readState(userId);
        if (params.key !== campaign.key || state.hasEnded) {
          throw new ApiError(400, 'CampaignEnded', { toast: 'campaignEnded' });
        }
        if (state.isComplete || state.checkedInToday) {
          throw new ApiError(400, 'AlreadyCheckedIn', { toast: 'alreadyCheckedIn' });
        }
        const items = campaign.rewards[state.days.length] ?? [];
        const amount = items.find(({ type }) => type === 'pirra')?.amount ?? 0;
        db.transaction(() => {
          db.prepare('INSERT INTO check_ins (user_id, campaign, day) VALUES (?, ?, ?)').run(
            userId,
            campaign.key,
            toDateString(now()),
          );
          addExpiringBalance(context, userId, '限时福利奖励', amount, getEndOfDay(state.endsAt));
        })();
        return { reward: { items }, record: { rewardSnapshot: items } };
      },
    ),
  ];
};
