import { apiClient } from '../api';
import { queryClient, queryKeys } from '../query';

export const MID_AUTUMN_CAMPAIGN_KEY = 'mid-autumn-festival-2026';

export interface CampaignRewardItem {
  /**
   * The kind of reward: "pirra", "chat_bubble", or a kind that this version of the app does not
   * know.
   */
  type: string;
  /** The amount of Pirra, the in-app currency. */
  amount?: number;
  /** The id of the chat bubble style that the user gets, for rewards of the type "chat_bubble". */
  itemId?: string;
}

export interface CampaignDayReward {
  day: number;
  /**
   * Whether the user has claimed the rewards of this day. Not reliable if the campaign's
   * `checkinMode` is "accumulative". In such campaigns, the rewards of the first `completedDays`
   * days are claimed.
   */
  claimed: boolean;
  items: CampaignRewardItem[];
}

export interface LimitedCheckinCampaign {
  key: string;
  /** Campaigns with lower numbers come first. */
  sortOrder: number;
  displayStartAt: string;
  displayEndAt: string;
  participationStartAt?: string;
  participationEndAt?: string;
  participationStatus: 'AVAILABLE' | 'NOT_STARTED' | 'COMPLETED' | 'ENDED';
  /** If "accumulative", missed days do not matter: each check-in earns the next reward. */
  checkinMode?: string;
  canCheckin: boolean;
  checkedInToday: boolean;
  totalRewardDays?: number;
  completedDays?: number;
  rewards: CampaignDayReward[];
}

/** The current limited-time campaigns, in which users get rewards for checking in daily. */
export interface LimitedCheckinCurrent {
  items?: LimitedCheckinCampaign[];
  /** The current time on the server. The device's clock may be wrong. */
  currentDate?: string;
}

export const getCheckinCurrent = () =>
  apiClient.get<LimitedCheckinCurrent>('/v1/campaign/limitedCheckinCampaigns/current');

export const limitedCheckinCampaignsQuery = {
  queryKey: [queryKeys.limitedCheckin],
  queryFn: getCheckinCurrent,
};

export const prefetchLimitedCheckinCampaigns = (): Promise<void> =>
  queryClient.prefetchQuery(limitedCheckinCampaignsQuery);
