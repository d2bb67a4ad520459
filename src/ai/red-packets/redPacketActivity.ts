import { formatTime } from '@/core/i18n/formatTime';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { RedPacketActivity, RedPacketKind } from './redPacketApi';

/** How likely a turn of the user brings a red packet while an activity runs. */
const RANDOM_CHANCE = 0.1;

const LIMIT_KEY = STORAGE_KEYS.RANDOM_RED_PACKET_REACH_MAX_CLAIM_LIMIT_DATE;

const getToday = (): string => formatTime(Date.now(), 'YYYY-MM-DD');

/** No random packet is asked for again before the next local day. */
export const noteRandomLimitReached = (): void => SyncStorage.note(LIMIT_KEY, getToday());

/** The first activity of its kind. */
export const getRedPacketActivity = (
  activities: readonly RedPacketActivity[] | undefined,
  type: RedPacketKind = 'random',
): RedPacketActivity | undefined =>
  Array.isArray(activities)
    ? activities.find((activity: RedPacketActivity) => activity.type === type)
    : undefined;

/** Draws whether this turn ends with a random red packet, and gives its activity's id then. */
export function getRedPacketIdToPass(
  activities: readonly RedPacketActivity[] | undefined,
): string | undefined {
  const id = getRedPacketActivity(activities)?.id;
  const isDrawn = Math.random() < RANDOM_CHANCE;
  return id && isDrawn && SyncStorage.getItem(LIMIT_KEY) !== getToday() ? id : undefined;
}
