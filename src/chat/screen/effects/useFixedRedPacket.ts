import type { ExtractAtomValue } from 'jotai';
import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity, type RedPacketActivity } from '@/ai/red-packets';
import { fixedRedPacketTriggerAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketActivities } from '../../session/replies/redPacketActivities';

const clearCampaignProgress = (): void =>
  store.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });

const incrementOpenedChatCount = (): void =>
  store.set(fixedRedPacketTriggerAtom, (progress) => ({ ...progress, turns: progress.turns + 1 }));

type CampaignProgressDecision =
  /** The stored progress belongs to a campaign that has ended, so clear it for the next campaign. */
  | { kind: 'clearProgress' }
  /**
   * Add this chat to the number of opened chats. If the user has opened enough chats, also request
   * the red packet.
   */
  | { kind: 'countChat'; activityIdToRequest?: string }
  /** Do nothing, because there is no campaign, or the user already has the red packet. */
  | { kind: 'none' };

/**
 * Decides what opening a chat means for the current campaign: whether the chat is counted, and
 * whether the user gets the red packet (a gift of money).
 */
function decideCampaignProgress(
  activities: readonly RedPacketActivity[],
  {
    turns: openedChats,
    triggedRedPacketActivityId: receivedActivityId,
    redPacketMaxClaimLimitReached: isLimitReached,
  }: ExtractAtomValue<typeof fixedRedPacketTriggerAtom>,
): CampaignProgressDecision {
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
 * Requests a campaign's fixed red packet: a gift of money that each user gets once, after opening
 * enough chats. A role sends it as a message. If the request fails, the next opened chat tries
 * again, because `requestRedPacket` records the campaign only after a success. `isLoaded` is false
 * while the chat's messages are loading.
 */
export function useFixedRedPacket(
  requestRedPacket: (activityId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  // `isKnown` is false if the campaigns could not be fetched. The next chat fetches them again.
  const { activities, isKnown } = useRedPacketActivities();
  /**
   * Whether this screen has counted its chat already. The effect can run again, but must count only
   * once.
   */
  const hasCountedChat = useRef(false);
  const isReady = contact !== undefined && isLoaded && isKnown;

  useEffect(() => {
    if (!isReady || hasCountedChat.current) return;
    const decision = decideCampaignProgress(activities, store.get(fixedRedPacketTriggerAtom));
    if (decision.kind === 'clearProgress') {
      clearCampaignProgress();
    } else if (decision.kind === 'countChat') {
      hasCountedChat.current = true;
      incrementOpenedChatCount();
      if (decision.activityIdToRequest) requestRedPacket(decision.activityIdToRequest);
    }
  }, [isReady, activities, requestRedPacket]);
}
