import type { ExtractAtomValue } from 'jotai';
import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity, type RedPacketCampaign } from '@/ai/red-packets';
import { atomStore, fixedRedPacketTriggerAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketCampaigns } from '../../session/replies/redPacketCampaigns';

const clearProgressTowardsRedPacket = (): void =>
  atomStore.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });

const incrementOpenedChatCount = (): void =>
  atomStore.set(fixedRedPacketTriggerAtom, (progress) => ({
    ...progress,
    turns: progress.turns + 1,
  }));

type RedPacketProgressUpdate =
  /** Delete the stored progress, because its campaign has ended. */
  | { kind: 'clearProgress' }
  /**
   * Count this chat. If `activityIdToRequest` is set, the user has now opened enough chats, so also
   * request the red packet.
   */
  | { kind: 'countChat'; activityIdToRequest?: string }
  /** Do nothing, because there is no campaign, or the user already has the red packet. */
  | { kind: 'none' };

/**
 * Returns how opening a chat changes the user's progress towards the campaign's red packet (a gift
 * of money).
 */
function getRedPacketProgressUpdate(
  activities: readonly RedPacketCampaign[],
  {
    turns: openedChats,
    triggedRedPacketActivityId: receivedActivityId,
    redPacketMaxClaimLimitReached: isLimitReached,
  }: ExtractAtomValue<typeof fixedRedPacketTriggerAtom>,
): RedPacketProgressUpdate {
  const activity = getRedPacketActivity(activities, 'fixed');
  if (!activity) {
    const isStale =
      receivedActivityId || isLimitReached || openedChats >= FIXED_RED_PACKET_TURN_THRESHOLD;
    return { kind: isStale ? 'clearProgress' : 'none' };
  }
  if (isLimitReached || activity.id === receivedActivityId) return { kind: 'none' };
  const hasOpenedEnoughChats = openedChats + 1 >= FIXED_RED_PACKET_TURN_THRESHOLD;
  return {
    kind: 'countChat',
    activityIdToRequest: hasOpenedEnoughChats ? activity.id : undefined,
  };
}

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
  // `isKnown` is false if the campaigns could not be fetched. Opened chats are not counted then.
  const { activities, isKnown } = useRedPacketCampaigns();
  /**
   * Whether this screen has counted its chat already. The effect can run again, but must count only
   * once.
   */
  const hasCountedChat = useRef(false);
  const isReady = contact !== undefined && isLoaded && isKnown;

  useEffect(() => {
    if (!isReady || hasCountedChat.current) return;
    const decision = getRedPacketProgressUpdate(
      activities,
      atomStore.get(fixedRedPacketTriggerAtom),
    );
    if (decision.kind === 'clearProgress') {
      clearProgressTowardsRedPacket();
    } else if (decision.kind === 'countChat') {
      hasCountedChat.current = true;
      incrementOpenedChatCount();
      if (decision.activityIdToRequest) requestRedPacket(decision.activityIdToRequest);
    }
  }, [isReady, activities, requestRedPacket]);
}
