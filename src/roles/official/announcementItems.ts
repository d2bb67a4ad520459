import { apiClient } from '@/core/api';
import { toTrimmedText } from '@/core/app';

export interface AnnouncementRecord {
  id?: unknown;
  title?: unknown;
  detail?: unknown;
  listImageUrl?: unknown;
  detailImageUrls?: unknown;
  sendTime?: unknown;
}

export interface AnnouncementItem {
  id: string;
  title: string;
  summary: string;
  content: string;
  /** The image in the list of announcements. */
  imageUrl?: string;
  imageUrls: string[];
  /** The time of the announcement in milliseconds, or 0 if unknown. */
  createdAt: number;
}

/** Times below this value are in seconds, all others in milliseconds. */
const TIMESTAMP_UNIT_THRESHOLD = 1_000_000_000_000;

export const getAllAnnouncements = () =>
  apiClient.get<{ announcements?: AnnouncementRecord[] }>('/v1/announcements/all');

export function parseAnnouncementSendTime(time: unknown): number {
  if (typeof time === 'number') {
    if (!Number.isFinite(time)) return 0;
    return time < TIMESTAMP_UNIT_THRESHOLD ? time * 1000 : time;
  }
  const text = toTrimmedText(time);
  if (/^\d+$/.test(text)) return parseAnnouncementSendTime(Number(text));
  return Date.parse(text) || 0;
}

export function collectImageUrls({
  imageUrl,
  imageUrls,
  images,
}: {
  imageUrl?: unknown;
  imageUrls?: unknown;
  images?: unknown;
}): string[] {
  const urls = [imageUrl, imageUrls, images].flat().map(toTrimmedText);
  return [...new Set(urls.filter(Boolean))];
}

export function toAnnouncementItem(record: AnnouncementRecord): AnnouncementItem {
  const content = toTrimmedText(record.detail);
  const imageUrl = toTrimmedText(record.listImageUrl) || undefined;
  const detailImages = collectImageUrls({ imageUrls: record.detailImageUrls });
  return {
    id: String(record.id),
    title: toTrimmedText(record.title),
    summary: content,
    content,
    imageUrl,
    imageUrls: detailImages.length > 0 ? detailImages : collectImageUrls({ imageUrl }),
    createdAt: parseAnnouncementSendTime(record.sendTime),
  };
}

/**
 * Converts announcements and sorts the newest first. Leaves out announcements without an id,
 * because users cannot open them.
 */
export const toAnnouncementItems = (records?: AnnouncementRecord[] | null): AnnouncementItem[] =>
  (records ?? [])
    .filter(({ id }) => toTrimmedText(id) !== '')
    .map(toAnnouncementItem)
    .sort((a, b) => b.createdAt - a.createdAt);
