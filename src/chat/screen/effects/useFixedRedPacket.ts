import type { ExtractAtomValue } from 'jotai';
import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity, type RedPacketActivity } from '@/ai/red-packets';
import { fixedRedPacketTriggerAtom, store } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketActivities } from '../../session/replies/redPacketActivities';

/**
 * The campaign whose red packet the user already has, and the number of chats that were opened
 * during the current campaign (`turns`).
 */
type FixedRedPacketRecord = ExtractAtomValue<typeof fixedRedPacketTriggerAtom>;

type FixedRedPacketDecision =
  /** The record belongs to a campaign that has ended, so clear it for the next campaign. */
  | { kind: 'clearRecord' }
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
function decideFixedRedPacket(
  activities: readonly RedPacketActivity[],
  record: FixedRedPacketRecord,
): FixedRedPacketDecision {
  const { triggedRedPacketActivityId: lastActivityId, turns: openedChats } = record;
  const isLimitReached = record.redPacketMaxClaimLimitReached;
  const activity = getRedPacketActivity(activities, 'fixed');
  if (!activity) {
    const isStale =
      lastActivityId || isLimitReached || openedChats >= FIXED_RED_PACKET_TURN_THRESHOLD;
    return { kind: isStale ? 'clearRecord' : 'none' };
  }
  if (isLimitReached || activity.id === lastActivityId) return { kind: 'none' };
  const hasOpenedEnoughChats = openedChats + 1 >= FIXED_RED_PACKET_TURN_THRESHOLD;
  return {
    kind: 'countChat',
    activityIdToRequest: hasOpenedEnoughChats ? activity.id : undefined,
  };
}

/**
 * Makes a role send the user one red packet (a gift of money) during each campaign, once the user
 * has opened enough chats. If sending fails, the next opened chat tries again, because
 * `requestRedPacket` records the campaign only after a success. `isLoaded` is false while the
 * chat's messages are loading.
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
  const hasContact = contact !== undefined;

  useEffect(() => {
    const isReady = hasContact && isLoaded && isKnown;
    if (!isReady || hasCountedChat.current) return;
    const record = store.get(fixedRedPacketTriggerAtom);
    const decision = decideFixedRedPacket(activities, record);
    if (decision.kind === 'clearRecord') {
      store.set(fixedRedPacketTriggerAtom, { turns: 0, redPacketMaxClaimLimitReached: false });
    } else if (decision.kind === 'countChat') {
      hasCountedChat.current = true;
      store.set(fixedRedPacketTriggerAtom, { ...record, turns: record.turns + 1 });
      if (decision.activityIdToRequest) requestRedPacket(decision.activityIdToRequest);
    }
  }, [hasContact, isLoaded, isKnown, activities, requestRedPacket]);
}
