import type { LimitedCheckinCampaign } from './limitedCheckin';

/**
 * Whether a campaign is shown at the given time. Also true exactly at the start and at the end of
 * its display period.
 */
export function isCampaignInDisplayWindow(
  campaign?: LimitedCheckinCampaign,
  currentDate?: string,
): boolean {
  if (!campaign || !currentDate) return false;
  const now = Date.parse(currentDate);
  // For an invalid date, `Date.parse` returns NaN, and the comparison with NaN is false.
  return Date.parse(campaign.displayStartAt) <= now && now <= Date.parse(campaign.displayEndAt);
}

/**
 * Returns the visible campaign with the lowest `sortOrder`. If several campaigns have the same
 * `sortOrder`, prefers a campaign that the user can take part in.
 */
export function pickPrimaryCampaign(
  campaigns: LimitedCheckinCampaign[] = [],
  currentDate?: string,
): LimitedCheckinCampaign | undefined {
  const getStatusOrder = ({ participationStatus }: LimitedCheckinCampaign) =>
    participationStatus === 'AVAILABLE' ? 0 : 1;
  const visibleCampaigns = campaigns.filter((campaign) =>
    isCampaignInDisplayWindow(campaign, currentDate),
  );
  return visibleCampaigns.sort(
    (a, b) => a.sortOrder - b.sortOrder || getStatusOrder(a) - getStatusOrder(b),
  )[0];
}
