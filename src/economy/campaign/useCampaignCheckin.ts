import type { LimitedCheckinCampaign } from '@/core/campaigns';
import { createExclusiveTask, useAtomValue } from '@/core/state';
import { checkInToCampaign } from './checkInToCampaign';
import { getCampaignCardContent } from './getCampaignCardContent';

/** Ignores further presses while a check-in is in progress. */
const campaignCheckInTask = createExclusiveTask();

/**
 * Checks in to a campaign when `handleCheckin` is called. Then calls `onUnlockBubble` if the reward
 * includes a chat bubble.
 */
export function useCampaignCheckin(
  campaign: LimitedCheckinCampaign,
  onUnlockBubble: (bubbleId: string) => void,
) {
  const isBusy = useAtomValue(campaignCheckInTask.isRunningAtom);

  async function checkIn(): Promise<void> {
    const bubbleId = await checkInToCampaign(campaign);
    if (bubbleId) onUnlockBubble(bubbleId);
  }

  async function handleCheckin(): Promise<void> {
    if (getCampaignCardContent(campaign).isDisabled) return;
    await campaignCheckInTask.run(checkIn);
  }

  return { isBusy, handleCheckin };
}
