export * from './limitedCheckin';
export { isCampaignInDisplayWindow, pickPrimaryCampaign } from './pickPrimaryCampaign';
export { useLimitedCheckin } from './useLimitedCheckin';
