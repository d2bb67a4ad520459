import { apiClient } from '../api';
import { queryClient, queryKeys } from '../query';

export const MID_AUTUMN_KEY = 'mid-autumn-festival-2026';

export interface CampaignRewardItem {
  /** "pirra", "chat_bubble" or something that is yet to come. */
  type: string;
  /** Of Pirra. */
  amount?: number;
  /** The bubble in the store. */
  itemId?: string;
}

export interface CampaignDayReward {
  day: number;
  claimed: boolean;
  items: CampaignRewardItem[];
}

export interface LimitedCheckinCampaign {
  key: string;
  /** Lower ones come first. */
  sortOrder: number;
  displayStartAt: string;
  displayEndAt: string;
  participationStartAt?: string;
  participationEndAt?: string;
  participationStatus: 'AVAILABLE' | 'NOT_STARTED' | 'COMPLETED' | 'ENDED';
  /** With "accumulative", every day up to `completedDays` has been claimed. */
  checkinMode?: string;
  canCheckin: boolean;
  checkedInToday: boolean;
  totalRewardDays?: number;
  completedDays?: number;
  rewards: CampaignDayReward[];
}

export interface LimitedCheckinCurrent {
  items?: LimitedCheckinCampaign[];
  /** The server's clock; the device's may be wrong. */
  currentDate?: string;
}

export const getCheckinCurrent = () =>
  apiClient.get<LimitedCheckinCurrent>('/v1/campaign/limitedCheckinCampaigns/current');

export const limitedCheckinQuery = {
  queryKey: [queryKeys.limitedCheckin],
  queryFn: getCheckinCurrent,
};

/** Has the campaigns ready for the screen that shows them. */
export const prefetchLimitedCheckin = (): Promise<void> =>
  queryClient.prefetchQuery(limitedCheckinQuery);
