import { apiClient, apiPath } from '@/core/api';
import type { CampaignRewardItem } from '@/core/campaigns';

export interface LimitedCheckinResult {
  /** What this check-in has paid. */
  reward?: { items?: CampaignRewardItem[] };
  /** The same as it was kept. */
  record?: { rewardSnapshot?: CampaignRewardItem[] };
}

export const doLimitedCheckin = (key: string) =>
  apiClient.post<LimitedCheckinResult>(
    apiPath`/v1/campaign/limitedCheckinCampaigns/${key}/checkin`,
    {},
    { hideError: true },
  );
