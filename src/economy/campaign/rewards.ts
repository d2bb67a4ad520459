import type { CampaignRewardItem } from '@/core/campaigns';

type RewardItems = CampaignRewardItem[] | undefined;

/** Returns the Pirra of a reward. Only its first Pirra item counts. */
export function getPirraAmount(items: RewardItems): number | undefined {
  const amount = items?.find(({ type }) => type === 'pirra')?.amount;
  return typeof amount === 'number' && amount > 0 ? amount : undefined;
}

export const hasBubble = (items: RewardItems): boolean =>
  !!items?.some(({ type }) => type === 'chat_bubble');

/** Returns the store's id of the chat bubble that a reward unlocks. */
export const getBubbleId = (items: RewardItems): string | undefined =>
  items?.find(({ type, itemId }) => type === 'chat_bubble' && itemId)?.itemId;
