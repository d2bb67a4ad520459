import type { CampaignRewardItem } from '@/core/campaigns';

type RewardItems = CampaignRewardItem[] | undefined;

/**
 * Returns how many Pirra (the app's currency) a reward contains. If the reward has several Pirra
 * items, only the first counts.
 */
export function getPirraAmount(items: RewardItems): number | undefined {
  const amount = items?.find(({ type }) => type === 'pirra')?.amount;
  return typeof amount === 'number' && amount > 0 ? amount : undefined;
}

export const hasBubbleStyleReward = (items: RewardItems): boolean =>
  !!items?.some(({ type }) => type === 'chat_bubble');

/** Returns the id of the chat bubble (a style for messages) that a reward unlocks, if any. */
export const getUnlockedBubbleStyleId = (items: RewardItems): string | undefined =>
  items?.find(({ type, itemId }) => type === 'chat_bubble' && itemId)?.itemId;
