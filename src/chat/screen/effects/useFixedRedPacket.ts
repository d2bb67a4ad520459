import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity } from '@/ai/red-packets';
import { fixedRedPacketTriggerAtom, useAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketActivities } from '../../session/replies/redPacketActivities';

/**
 * During a campaign, has the role of the opened chat send the red packet that each user gets once.
 * If that fails, the next chat tries again.
 */
export function useFixedRedPacket(
  requestRedPacket: (activityId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  // `isKnown` is false if the campaigns could not be fetched. The next chat fetches them again.
  const { activities, isKnown } = useRedPacketActivities();
  const isReady = isLoaded && isKnown;
  const [record, setRecord] = useAtom(fixedRedPacketTriggerAtom);
  const hasCountedChat = useRef(false);
  const hasContact = contact !== undefined;

  useEffect(() => {
    if (!hasContact || !isReady || hasCountedChat.current) return;
    const {
      triggedRedPacketActivityId: lastActivityId,
      redPacketMaxClaimLimitReached,
      turns,
    } = record;
    const activity = getRedPacketActivity(activities, 'fixed');
    if (!activity) {
      const isStale =
        lastActivityId || redPacketMaxClaimLimitReached || turns >= FIXED_RED_PACKET_TURN_THRESHOLD;
      if (isStale) setRecord({ turns: 0, redPacketMaxClaimLimitReached: false });
      return;
    }
    if (redPacketMaxClaimLimitReached || activity.id === lastActivityId) return;
    hasCountedChat.current = true;
    setRecord({ ...record, turns: turns + 1 });
    if (activity.id && turns + 1 >= FIXED_RED_PACKET_TURN_THRESHOLD) requestRedPacket(activity.id);
  }, [hasContact, isReady, activities, record, setRecord, requestRedPacket]);
}
