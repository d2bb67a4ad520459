import { getServerTime } from '@/core/api/serverTime';
import { STORAGE_KEYS, SyncStorage } from '@/core/state';
import type { AnnouncementItem } from './announcementItems';

/** Tolerance for differences between the clocks of the device and the server. */
const CLOCK_TOLERANCE_MS = 1000;

/** Returns the time of the newest announcement that the user has seen, or 0. */
export const getOfficialAnnouncementsLastReadAt = (): number =>
  parseInt(SyncStorage.getItem(STORAGE_KEYS.OFFICIAL_ANNOUNCEMENTS_LAST_READ_AT) ?? '', 10) || 0;

export const getLatestAnnouncementCreatedAt = (items: readonly AnnouncementItem[]): number =>
  Math.max(0, ...items.map(({ createdAt }) => createdAt));

/** Returns the unread announcements, without those that are scheduled for the future. */
export const getUnreadAnnouncements = (
  items: readonly AnnouncementItem[],
  lastReadAt: number,
  now = getServerTime(),
): AnnouncementItem[] =>
  items.filter(({ createdAt }) => createdAt > lastReadAt && createdAt <= now + CLOCK_TOLERANCE_MS);

export function markOfficialAnnouncementsRead(
  items: readonly AnnouncementItem[],
  { fallbackToNow = false }: { fallbackToNow?: boolean } = {},
): void {
  const readAt = getLatestAnnouncementCreatedAt(items) || (fallbackToNow ? getServerTime() : 0);
  if (!readAt) return;
  SyncStorage.trySetItem(STORAGE_KEYS.OFFICIAL_ANNOUNCEMENTS_LAST_READ_AT, String(readAt));
}
