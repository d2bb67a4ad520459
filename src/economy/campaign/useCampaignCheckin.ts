import type { LimitedCheckinCampaign } from '@/core/campaigns';
import { createTaskLock, useAtomValue } from '@/core/state';
import { checkInToMidAutumnCampaign } from './checkInToMidAutumnCampaign';
import { getCampaignCardContent } from './getCampaignCardContent';

/** Prevents a double press from sending two check-ins. */
const campaignCheckInLock = createTaskLock();

/**
 * Returns `handleCheckin`, which collects the campaign's reward for today. Calls `onUnlockBubble`
 * if the reward includes a chat bubble.
 */
export function useCampaignCheckin(
  campaign: LimitedCheckinCampaign,
  onUnlockBubble: (bubbleId: string) => void,
) {
  const isBusy = useAtomValue(campaignCheckInLock.isRunningAtom);

  async function checkIn(): Promise<void> {
    const bubbleId = await checkInToMidAutumnCampaign(campaign.key);
    if (bubbleId) onUnlockBubble(bubbleId);
  }

  async function handleCheckin(): Promise<void> {
    if (getCampaignCardContent(campaign).isDisabled) return;
    await campaignCheckInLock.run(checkIn);
  }

  return { isBusy, handleCheckin };
}
