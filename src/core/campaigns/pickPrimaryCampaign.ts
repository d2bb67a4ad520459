import type { LimitedCheckinCampaign } from './limitedCheckin';

/** Whether a campaign is to be seen at a time, its first and its last moment included. */
export function isCampaignInDisplayWindow(
  campaign?: LimitedCheckinCampaign,
  currentDate?: string,
): boolean {
  if (!campaign || !currentDate) return false;
  const [start, now, end] = [campaign.displayStartAt, currentDate, campaign.displayEndAt].map(
    (text) => Date.parse(text),
  ) as [number, number, number];
  // One that cannot be read compares as false.
  return start <= now && now <= end;
}

/** The campaign that goes before all others that are to be seen. */
export function pickPrimaryCampaign(
  campaigns: LimitedCheckinCampaign[] = [],
  currentDate?: string,
): LimitedCheckinCampaign | undefined {
  const closed = (campaign: LimitedCheckinCampaign) =>
    Number(campaign.participationStatus !== 'AVAILABLE');
  return campaigns
    .filter((campaign) => isCampaignInDisplayWindow(campaign, currentDate))
    .sort((a, b) => a.sortOrder - b.sortOrder || closed(a) - closed(b))[0];
}
