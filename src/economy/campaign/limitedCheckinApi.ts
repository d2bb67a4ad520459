import { apiClient } from '@/core/api';
import type { CampaignRewardItem } from '@/core/campaigns';

export interface LimitedCheckinResult {
  /** What this check-in has paid. */
  reward?: { items?: CampaignRewardItem[] };
  /** The same as it was kept. */
  record?: { rewardSnapshot?: CampaignRewardItem[] };
}

export const doLimitedCheckin = (key: string) =>
  apiClient.post<LimitedCheckinResult>(
    `/v1/campaign/limitedCheckinCampaigns/${encodeURIComponent(key)}/checkin`,
    {},
    { hideError: true },
  );
