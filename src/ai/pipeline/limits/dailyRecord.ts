import { formatTime } from '@/core/i18n/formatTime';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { RoleActionKindWithDailyLimit } from '../../prompt/limitedActions';

/** Counts a role's limited actions on one day, in the device's time zone. */
export interface ActionRateLimitRecord {
  /** "YYYY-MM-DD" */
  date: string;
  /** How often the role has used each limited action. */
  counts: Record<RoleActionKindWithDailyLimit, number>;
  /**
   * True until the day's first reply in which the model also writes "thoughts": new memories,
   * drafts of posts or similar. Most replies contain no thoughts, so this can stay true for several
   * replies.
   */
  isFirstTurnToday: boolean;
}

const getStorageKey = (contactId: string) => `action_rate_limit_${contactId}`;

export const formatDay = (time: number): string => formatTime(time, 'YYYY-MM-DD');

/** Returns today's record. If the stored record is from an earlier day, returns an empty record. */
export function getCountRecord(contactId: string): ActionRateLimitRecord {
  const date = formatDay(Date.now());
  const none = { transfer: 0, tap: 0, recalled: 0, wx_post: 0 };
  const stored = readStoredJson<ActionRateLimitRecord | null>(getStorageKey(contactId), null);
  if (stored?.date !== date) return { date, counts: none, isFirstTurnToday: true };
  return { ...stored, counts: { ...none, ...stored.counts } };
}

export const saveActionRateLimitRecord = (contactId: string, record: ActionRateLimitRecord): void =>
  SyncStorage.trySetItem(getStorageKey(contactId), JSON.stringify(record));

/** Deletes a role's counts of actions with a daily limit. Call this when the role is deleted. */
export const cleanupRateLimitData = (contactId: string): void =>
  SyncStorage.removeItem(getStorageKey(contactId));
