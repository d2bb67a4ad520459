import type { ExtractAtomValue } from 'jotai';
import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity, type RedPacketActivity } from '@/ai/red-packets';
import { fixedRedPacketTriggerAtom, useAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketActivities } from '../../session/replies/redPacketActivities';

/** The campaign whose red packet the user already has, and the number of opened chats. */
type FixedRedPacketRecord = ExtractAtomValue<typeof fixedRedPacketTriggerAtom>;

type FixedRedPacketDecision =
  /** The record belongs to a campaign that has ended, so clear it for the next campaign. */
  | { kind: 'clearRecord' }
  /** Count this chat. If enough chats were opened, also request the red packet. */
  | { kind: 'countChat'; activityIdToRequest?: string }
  /** There is no campaign, or the user has its red packet already. */
  | { kind: 'none' };

/**
 * Decides whether an opened chat is counted, and whether its role sends the red packet of a current
 * campaign.
 */
function decideFixedRedPacket(
  activities: readonly RedPacketActivity[],
  record: FixedRedPacketRecord,
): FixedRedPacketDecision {
  const { triggedRedPacketActivityId: lastActivityId, turns } = record;
  const isLimitReached = record.redPacketMaxClaimLimitReached;
  const activity = getRedPacketActivity(activities, 'fixed');
  if (!activity) {
    const isStale = lastActivityId || isLimitReached || turns >= FIXED_RED_PACKET_TURN_THRESHOLD;
    return { kind: isStale ? 'clearRecord' : 'none' };
  }
  if (isLimitReached || activity.id === lastActivityId) return { kind: 'none' };
  const hasEnoughTurns = turns + 1 >= FIXED_RED_PACKET_TURN_THRESHOLD;
  return { kind: 'countChat', activityIdToRequest: hasEnoughTurns ? activity.id : undefined };
}

/**
 * During a campaign, gives each user one red packet (a gift of money), which the role of an opened
 * chat sends. If that fails, the next opened chat tries again, since only a red packet that was
 * sent is recorded.
 */
export function useFixedRedPacket(
  requestRedPacket: (activityId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  // `isKnown` is false if the campaigns could not be fetched. The next chat fetches them again.
  const { activities, isKnown } = useRedPacketActivities();
  const [record, setRecord] = useAtom(fixedRedPacketTriggerAtom);
  /**
   * Whether this chat is counted already. Counting changes `record`, so the effect runs a second
   * time, and must not count the chat again.
   */
  const hasCountedChat = useRef(false);
  const isReady = contact !== undefined && isLoaded && isKnown;

  useEffect(() => {
    if (!isReady || hasCountedChat.current) return;
    const decision = decideFixedRedPacket(activities, record);
    if (decision.kind === 'clearRecord') {
      setRecord({ turns: 0, redPacketMaxClaimLimitReached: false });
    } else if (decision.kind === 'countChat') {
      hasCountedChat.current = true;
      setRecord({ ...record, turns: record.turns + 1 });
      if (decision.activityIdToRequest) requestRedPacket(decision.activityIdToRequest);
    }
  }, [isReady, activities, record, setRecord, requestRedPacket]);
}
