import { formatTime } from '@/core/i18n/formatTime';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { RedPacketCampaign, RedPacketKind } from './redPacketApi';

/**
 * The probability that a reply contains a red packet (a gift of money) while a campaign is running.
 */
const RED_PACKET_PROBABILITY_PER_REPLY = 0.1;

const RED_PACKET_LIMIT_REACHED_DATE_KEY = STORAGE_KEYS.RANDOM_RED_PACKET_REACH_MAX_CLAIM_LIMIT_DATE;

const formatToday = (): string => formatTime(Date.now(), 'YYYY-MM-DD');

/**
 * Records that the user has received the daily maximum of random red packets (gifts of money). The
 * app requests no more of them until the next day, in local time.
 */
export const markRedPacketLimitReached = (): void =>
  SyncStorage.trySetItem(RED_PACKET_LIMIT_REACHED_DATE_KEY, formatToday());

export const getRedPacketActivity = (
  activities: readonly RedPacketCampaign[] | undefined,
  type: RedPacketKind = 'random',
): RedPacketCampaign | undefined =>
  Array.isArray(activities)
    ? activities.find((activity: RedPacketCampaign) => activity.type === type)
    : undefined;

/**
 * Decides at random whether the next reply contains a red packet (a gift of money). Returns the id
 * of the red packet's campaign, or undefined if the reply contains none.
 */
export function getRedPacketIdToPass(
  activities: readonly RedPacketCampaign[] | undefined,
): string | undefined {
  const isDrawn = Math.random() < RED_PACKET_PROBABILITY_PER_REPLY;
  const isLimitReached = SyncStorage.getItem(RED_PACKET_LIMIT_REACHED_DATE_KEY) === formatToday();
  return isDrawn && !isLimitReached ? getRedPacketActivity(activities)?.id : undefined;
}
