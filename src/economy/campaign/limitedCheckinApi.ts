import { apiClient, apiPath } from '@/core/api';
import type { CampaignRewardItem } from '@/core/campaigns';

export interface LimitedCheckinResult {
  /** The reward of this check-in. */
  reward?: { items?: CampaignRewardItem[] };
  /** The stored record of this check-in, which contains a copy of the reward. */
  record?: { rewardSnapshot?: CampaignRewardItem[] };
}

export const doLimitedCheckin = (key: string) =>
  apiClient.post<LimitedCheckinResult>(
    apiPath`/v1/campaign/limitedCheckinCampaigns/${key}/checkin`,
    {},
    { hideError: true },
  );
