import { useEffect, useRef } from 'react';
import { FIXED_RED_PACKET_TURN_THRESHOLD } from '@/ai';
import { getRedPacketActivity } from '@/ai/red-packets';
import { fixedRedPacketTriggerAtom, useAtom } from '@/core/state';
import type { Contact } from '@/model';
import { useRedPacketActivities } from '../../session/replies/redPacketActivities';

/**
 * Has the role of the first chat that is opened during a campaign give the red packet that everybody
 * gets once. What fails is tried again in the next chat.
 */
export function useFixedRedPacket(
  trigger: (activityId: string) => unknown,
  contact?: Contact,
  isLoaded = true,
): void {
  // After a failure nobody knows whether a campaign runs. The next chat asks again.
  const { activities, isKnown } = useRedPacketActivities();
  const isReady = isLoaded && isKnown;
  const [record, setRecord] = useAtom(fixedRedPacketTriggerAtom);
  const hasCounted = useRef(false);
  const hasContact = contact !== undefined;

  useEffect(() => {
    if (!hasContact || !isReady || hasCounted.current) return;
    const { triggedRedPacketActivityId: givenId, redPacketMaxClaimLimitReached, turns } = record;
    const activity = getRedPacketActivity(activities, 'fixed');
    if (!activity) {
      const isStale =
        givenId || redPacketMaxClaimLimitReached || turns >= FIXED_RED_PACKET_TURN_THRESHOLD;
      if (isStale) setRecord({ turns: 0, redPacketMaxClaimLimitReached: false });
      return;
    }
    if (redPacketMaxClaimLimitReached || activity.id === givenId) return;
    hasCounted.current = true;
    setRecord({ ...record, turns: turns + 1 });
    if (activity.id && turns + 1 >= FIXED_RED_PACKET_TURN_THRESHOLD) trigger(activity.id);
  }, [hasContact, isReady, activities, record, setRecord, trigger]);
}
