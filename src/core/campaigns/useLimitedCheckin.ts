import { useQuery } from '@tanstack/react-query';
import { checkIsLoggedIn } from '../api/storedTokens';
import { limitedCheckinQuery } from './limitedCheckin';
import { pickPrimaryCampaign } from './pickPrimaryCampaign';

interface Options {
  /** Without one, the campaign that goes before all others. */
  campaignKey?: string;
  enabled?: boolean;
}

/** A campaign in which the user checks in for some days. */
export function useLimitedCheckin({ campaignKey, enabled = true }: Options = {}) {
  const query = useQuery({ ...limitedCheckinQuery, enabled: enabled && checkIsLoggedIn() });
  const { items, currentDate } = query.data ?? {};
  const campaign = campaignKey
    ? items?.find(({ key }) => key === campaignKey)
    : pickPrimaryCampaign(items, currentDate);
  return { ...query, campaign, currentDate, isCampaignVisible: !!campaign };
}
