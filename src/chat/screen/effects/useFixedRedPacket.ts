import { useEffect, useEffectEvent, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity } from '@/ai/red-packets';
import { atomStore, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketCampaigns } from '../../session/replies/redPacketCampaigns';

/** Deletes the user's progress, so that the next "fixed" campaign starts at 0. */
function resetProgress(): void {
  const { turns, triggedRedPacketActivityId, redPacketMaxClaimLimitReached } =
    atomStore.get(fixedRedPacketTriggerAtom);
  const hasProgress = turns > 0 || triggedRedPacketActivityId || redPacketMaxClaimLimitReached;
  if (!hasProgress) return;
  atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });
}

/**
 * Counts an opened chat, unless the user already has the red packet of the campaign. Returns whether
 * the role of this chat must send the red packet. Currently, the first chat is enough
 * (`FIXED_RED_PACKET_TURN_THRESHOLD`), and later chats only count if the request has failed.
 */
function countOpenedChat(campaignId: string): boolean {
  const progress = atomStore.get(fixedRedPacketTriggerAtom);
  const hasReceivedRedPacket = progress.triggedRedPacketActivityId === campaignId;
  // If the server has refused a red packet because of the user's limit, also skip the following
  // campaigns, until there is a time without a "fixed" campaign.
  if (hasReceivedRedPacket || progress.redPacketMaxClaimLimitReached) return false;
  const turns = progress.turns + 1;
  atomStore.set(fixedRedPacketTriggerAtom, { ...progress, turns });
  return turns >= FIXED_RED_PACKET_TURN_THRESHOLD;
}

/**
 * Requests the red packet (a gift of money) that each user gets once per "fixed" campaign, for
 * opening a chat. If the request fails, the next opened chat tries again.
 */
export function useFixedRedPacket(
  /** Does nothing while another chat is requesting the red packet. */
  requestRedPacket: (campaignId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  const { campaigns, isKnown } = useRedPacketCampaigns();
  const campaignId = getRedPacketActivity(campaigns, 'fixed')?.id;
  const openedContactId = isLoaded && isKnown ? contact?.id : undefined;

  /** The chat that has requested a red packet. It sends no second request for another campaign. */
  const requestingContactId = useRef<string>(undefined);
  const handleOpenedChat = useEffectEvent(() => {
    if (requestingContactId.current === openedContactId) return;
    if (!campaignId) {
      resetProgress();
    } else if (countOpenedChat(campaignId)) {
      requestingContactId.current = openedContactId;
      requestRedPacket(campaignId);
    }
  });
  useEffect(() => {
    if (openedContactId) handleOpenedChat();
  }, [openedContactId, campaignId]);
}
