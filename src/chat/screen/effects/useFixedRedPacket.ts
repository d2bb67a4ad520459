import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity } from '@/ai/red-packets';
import { atomStore, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketCampaigns } from '../../session/replies/redPacketCampaigns';

/** Deletes the stored progress after a campaign, so that the next campaign starts at 0. */
function resetFixedRedPacketProgress(): void {
  const progress = atomStore.get(fixedRedPacketTriggerAtom);
  const hasProgress =
    progress.turns > 0 ||
    progress.triggedRedPacketActivityId !== undefined ||
    progress.redPacketMaxClaimLimitReached;
  if (!hasProgress) return;
  atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });
}

function canGetRedPacket(campaignId: string): boolean {
  const { triggedRedPacketActivityId: lastReceivedCampaignId, redPacketMaxClaimLimitReached } =
    atomStore.get(fixedRedPacketTriggerAtom);
  // `redPacketMaxClaimLimitReached` means that the server has refused a red packet because of the
  // user's limit. In that case, also skip later "fixed" campaigns, until
  // `resetFixedRedPacketProgress` clears the flag because no such campaign is running.
  return !redPacketMaxClaimLimitReached && lastReceivedCampaignId !== campaignId;
}

function incrementOpenedChatCount(): number {
  const progress = atomStore.get(fixedRedPacketTriggerAtom);
  const turns = progress.turns + 1;
  atomStore.set(fixedRedPacketTriggerAtom, { ...progress, turns });
  return turns;
}

/**
 * Requests the red packet (a gift of money) of a "fixed" campaign. Each user gets one red packet per
 * "fixed" campaign, for opening enough chats. If the request fails, the next opened chat tries
 * again.
 */
export function useFixedRedPacket(
  requestRedPacket: (campaignId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  const { campaigns, isKnown } = useRedPacketCampaigns();
  const contactId = isLoaded ? contact?.id : undefined;
  /** Prevents counting a chat twice when the effect runs again. */
  const countedContactId = useRef<string>(undefined);

  useEffect(() => {
    if (!contactId || !isKnown || countedContactId.current === contactId) return;
    const campaign = getRedPacketActivity(campaigns, 'fixed');
    if (!campaign) {
      resetFixedRedPacketProgress();
      return;
    }
    if (!canGetRedPacket(campaign.id)) return;
    countedContactId.current = contactId;
    const openedChats = incrementOpenedChatCount();
    if (openedChats >= FIXED_RED_PACKET_TURN_THRESHOLD) requestRedPacket(campaign.id);
  }, [contactId, isKnown, campaigns, requestRedPacket]);
}
