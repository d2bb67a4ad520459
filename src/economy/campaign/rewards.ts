import type { CampaignRewardItem } from '@/core/campaigns';

type Items = CampaignRewardItem[] | undefined;

/** The Pirra of a reward. Only the first entry counts. */
export function getPirraAmount(items: Items): number | undefined {
  const amount = items?.find(({ type }) => type === 'pirra')?.amount;
  return typeof amount === 'number' && amount > 0 ? amount : undefined;
}

export const hasBubble = (items: Items): boolean =>
  !!items?.some(({ type }) => type === 'chat_bubble');

/** The chat bubble that a reward unlocks, by its place in the store. */
export const getBubbleId = (items: Items): string | undefined =>
  items?.find(({ type, itemId }) => type === 'chat_bubble' && itemId)?.itemId;
