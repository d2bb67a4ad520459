import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity } from '@/ai/red-packets';
import { atomStore, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketCampaigns } from '../../session/replies/redPacketCampaigns';

/** The user's progress towards the red packet (a gift of money) of a campaign. */
interface ProgressTowardsRedPacket {
  openedChats: number;
  /** Id of the campaign whose red packet the user has received last. */
  receivedCampaignId?: string;
  /** Whether the user has received the maximum number of red packets. */
  isLimitReached: boolean;
}

/** Reads the stored progress, whose fields have names from earlier versions of the app. */
function readProgressTowardsRedPacket(): ProgressTowardsRedPacket {
  const stored = atomStore.get(fixedRedPacketTriggerAtom);
  return {
    openedChats: stored.turns,
    receivedCampaignId: stored.triggedRedPacketActivityId,
    isLimitReached: stored.redPacketMaxClaimLimitReached,
  };
}

const clearProgressTowardsRedPacket = (): void =>
  atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });

const storeOpenedChatCount = (openedChats: number): void =>
  atomStore.set(fixedRedPacketTriggerAtom, (stored) => ({ ...stored, turns: openedChats }));

/**
 * During a campaign, the user gets a red packet (a gift of money) for opening enough chats. Returns
 * whether the user has opened enough chats, has received a red packet, or can get no more red
 * packets.
 */
const isCampaignGoalReached = (progress: ProgressTowardsRedPacket): boolean =>
  Boolean(progress.receivedCampaignId) ||
  progress.isLimitReached ||
  progress.openedChats >= FIXED_RED_PACKET_TURN_THRESHOLD;

/**
 * Requests a red packet (a gift of money) when the user has opened enough chats during a campaign.
 * Each user gets one red packet per campaign. If the request fails, the next opened chat tries
 * again.
 */
export function useFixedRedPacket(
  requestRedPacket: (activityId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  // Count this chat as opened only when the campaigns are fetched (`isKnown`).
  const { activities, isKnown } = useRedPacketCampaigns();
  /**
   * Whether this screen has already added its chat to the number of opened chats, for which the
   * user gets a red packet (a gift of money). Prevents the effect from counting the chat twice when
   * it runs again.
   */
  const hasCountedChat = useRef(false);
  const isReady = contact !== undefined && isLoaded && isKnown;

  useEffect(() => {
    if (!isReady || hasCountedChat.current) return;
    const progress = readProgressTowardsRedPacket();
    const campaign = getRedPacketActivity(activities, 'fixed');
    if (!campaign) {
      // The campaign has ended, so the next one begins anew.
      if (isCampaignGoalReached(progress)) clearProgressTowardsRedPacket();
      return;
    }
    if (progress.isLimitReached || progress.receivedCampaignId === campaign.id) return;

    hasCountedChat.current = true;
    const openedChats = progress.openedChats + 1;
    storeOpenedChatCount(openedChats);
    if (openedChats >= FIXED_RED_PACKET_TURN_THRESHOLD) requestRedPacket(campaign.id);
  }, [isReady, activities, requestRedPacket]);
}
