import { useEffect, useEffectEvent, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity } from '@/ai/red-packets';
import { atomStore, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketCampaigns } from '../../session/replies/redPacketCampaigns';

/** Resets the user's progress towards a red packet (a gift of money) when no campaign is running. */
function resetProgress(): void {
  const { turns, triggedRedPacketActivityId, redPacketMaxClaimLimitReached } =
    atomStore.get(fixedRedPacketTriggerAtom);
  const hasProgress = turns > 0 || triggedRedPacketActivityId || redPacketMaxClaimLimitReached;
  if (!hasProgress) return;
  atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });
}

/**
 * Counts a chat that the user has opened during a campaign. Returns whether the campaign's red
 * packet is now due. Each user gets only one red packet per campaign.
 */
function countOpenedChat(campaignId: string): boolean {
  const progress = atomStore.get(fixedRedPacketTriggerAtom);
  const hasReceivedRedPacket = progress.triggedRedPacketActivityId === campaignId;
  // `redPacketMaxClaimLimitReached` applies to all campaigns, not only to this one. `resetProgress`
  // clears this flag when no campaign is running.
  if (hasReceivedRedPacket || progress.redPacketMaxClaimLimitReached) return false;
  const turns = progress.turns + 1;
  atomStore.set(fixedRedPacketTriggerAtom, { ...progress, turns });
  return turns >= FIXED_RED_PACKET_TURN_THRESHOLD;
}

/**
 * Requests a red packet (a gift of money) when the user opens a chat during a "fixed" campaign,
 * which gives each user only one. If the request fails, the next opened chat tries again.
 */
export function useFixedRedPacket(
  /** Does nothing while another chat is requesting the red packet. */
  requestRedPacket: (campaignId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  const { campaigns, isKnown } = useRedPacketCampaigns();
  const campaignId = getRedPacketActivity(campaigns, 'fixed')?.id;
  /** Undefined until the chat and the campaigns are loaded. */
  const openedContactId = isLoaded && isKnown ? contact?.id : undefined;

  const request = useEffectEvent(requestRedPacket);
  /**
   * Id of the chat that last requested a red packet. Prevents a second request if another campaign
   * begins while the chat is open.
   */
  const lastRequestingContactId = useRef<string>(undefined);
  useEffect(() => {
    if (!openedContactId || lastRequestingContactId.current === openedContactId) return;
    if (!campaignId) {
      resetProgress();
      return;
    }
    const isDue = countOpenedChat(campaignId);
    if (!isDue) return;
    lastRequestingContactId.current = openedContactId;
    request(campaignId);
  }, [openedContactId, campaignId]);
}
