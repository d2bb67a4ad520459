import type { LocalMessage } from '@/model';
import type { RoleActionKindWithDailyLimit } from '../../prompt/limitedActions';
import { isAssistantRoleRecalledMessage } from '../../recall/roleRecall';
import { AI_BEHAVIOR_CONFIG } from '../../prompt/behaviorConfig';
import { formatDay, getCountRecord, saveActionRateLimitRecord } from './dailyRecord';

const { RATE_LIMIT } = AI_BEHAVIOR_CONFIG;

/** How often a role may use each of these actions per day. */
export const DAILY_ACTION_LIMITS: Readonly<Record<RoleActionKindWithDailyLimit, number>> = {
  transfer: RATE_LIMIT.TRANSFER_DAILY,
  tap: RATE_LIMIT.TAP_DAILY,
  recalled: RATE_LIMIT.RECALLED_DAILY,
  wx_post: RATE_LIMIT.WX_POST_DAILY,
};

const LIMITED_ACTION_KINDS = Object.keys(DAILY_ACTION_LIMITS) as RoleActionKindWithDailyLimit[];

/** Returns the kinds of actions for which the role has reached its daily limit. */
export function getRateLimitedTypes(contactId: string): Set<RoleActionKindWithDailyLimit> {
  const { counts } = getCountRecord(contactId);
  return new Set(LIMITED_ACTION_KINDS.filter((kind) => counts[kind] >= DAILY_ACTION_LIMITS[kind]));
}

export const isRateLimited = (contactId: string, kind: RoleActionKindWithDailyLimit): boolean =>
  getRateLimitedTypes(contactId).has(kind);

export function incrementActionCount(contactId: string, kind: RoleActionKindWithDailyLimit): void {
  const record = getCountRecord(contactId);
  record.counts[kind] += 1;
  saveActionRateLimitRecord(contactId, record);
}

/**
 * Updates the number of messages that the role has recalled (taken back) today, because the role
 * may also have replied on the user's other devices.
 */
export function syncRecalledCountFromHistory(
  contactId: string,
  messages: readonly LocalMessage[],
): void {
  const today = formatDay(Date.now());
  const count = messages.filter(
    (message) => formatDay(message.createdAt) === today && isAssistantRoleRecalledMessage(message),
  ).length;
  const record = getCountRecord(contactId);
  if (count <= record.counts.recalled) return;
  record.counts.recalled = count;
  saveActionRateLimitRecord(contactId, record);
}
