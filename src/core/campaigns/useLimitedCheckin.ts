import { useQuery } from '@tanstack/react-query';
import { checkIsLoggedIn } from '../api/storedTokens';
import { limitedCheckinCampaignsQuery } from './limitedCheckin';
import { pickPrimaryCampaign } from './pickPrimaryCampaign';

interface CheckInCampaignOptions {
  /**
   * The key of the campaign to return. By default, the most important visible campaign is returned.
   */
  campaignKey?: string;
  enabled?: boolean;
}

/** Returns a campaign in which the user checks in daily for rewards. */
export function useLimitedCheckin({ campaignKey, enabled = true }: CheckInCampaignOptions = {}) {
  const query = useQuery({
    ...limitedCheckinCampaignsQuery,
    enabled: enabled && checkIsLoggedIn(),
  });
  const { items, currentDate } = query.data ?? {};
  const campaign = campaignKey
    ? items?.find(({ key }) => key === campaignKey)
    : pickPrimaryCampaign(items, currentDate);
  return { ...query, campaign, currentDate, isCampaignVisible: !!campaign };
}
