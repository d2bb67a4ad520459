import { formatTime } from '@/core/i18n/formatTime';
import { readStoredJson, SyncStorage } from '@/core/state';
import type { LimitedActionKind } from '../../prompt/actionLimits';

/** What a role has done on one day of the device's calendar. */
export interface ActionRateLimitRecord {
  /** "YYYY-MM-DD" */
  date: string;
  counts: Record<LimitedActionKind, number>;
  /** The role has not thought anything through yet today. */
  isFirstTurnToday: boolean;
}

const keyOf = (contactId: string) => `action_rate_limit_${contactId}`;

export const toDay = (time: number): string => formatTime(time, 'YYYY-MM-DD');

/** Today's record; that of an earlier day counts no more. */
export function getCountRecord(contactId: string): ActionRateLimitRecord {
  const date = toDay(Date.now());
  const none = { transfer: 0, tap: 0, recalled: 0, wx_post: 0 };
  const stored = readStoredJson<ActionRateLimitRecord | null>(keyOf(contactId), null);
  if (stored?.date !== date) return { date, counts: none, isFirstTurnToday: true };
  return { ...stored, counts: { ...none, ...stored.counts } };
}

export const saveCountRecord = (contactId: string, record: ActionRateLimitRecord): void =>
  SyncStorage.note(keyOf(contactId), JSON.stringify(record));

/** For a role that is deleted. */
export const cleanupRateLimitData = (contactId: string): void =>
  SyncStorage.removeItem(keyOf(contactId));
