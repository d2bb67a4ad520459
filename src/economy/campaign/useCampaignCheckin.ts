import { useRef, useState } from 'react';
import type { LimitedCheckinCampaign } from '@/core/campaigns';
import { checkInToCampaign } from './checkInToCampaign';
import { readCampaign } from './readCampaign';

/** The campaign's check-in, one at a time. */
export function useCampaignCheckin(
  campaign: LimitedCheckinCampaign,
  onUnlockBubble: (itemId: string) => void,
) {
  const [isBusy, setIsBusy] = useState(false);
  // A press may come before the state has reached the button.
  const isRunning = useRef(false);

  async function handleCheckin(): Promise<void> {
    if (isRunning.current || readCampaign(campaign).isDisabled) return;
    isRunning.current = true;
    setIsBusy(true);
    const itemId = await checkInToCampaign(campaign);
    if (itemId) onUnlockBubble(itemId);
    isRunning.current = false;
    setIsBusy(false);
  }

  return { isBusy, handleCheckin };
}
