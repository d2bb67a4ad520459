import { apiClient } from '@/core/api';
import { getTrimmedStringOrEmpty } from '@/core/app';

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
const MIN_TIMESTAMP_READ_AS_MILLISECONDS = 1_000_000_000_000;

export const getAllAnnouncements = () =>
  apiClient.get<{ announcements?: AnnouncementRecord[] }>('/v1/announcements/all');

export function parseAnnouncementSendTime(time: unknown): number {
  if (typeof time === 'number') {
    if (!Number.isFinite(time)) return 0;
    return time < MIN_TIMESTAMP_READ_AS_MILLISECONDS ? time * 1000 : time;
  }
  const text = getTrimmedStringOrEmpty(time);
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
  const urls = [imageUrl, imageUrls, images].flat().map(getTrimmedStringOrEmpty);
  return [...new Set(urls.filter(Boolean))];
}

export function toAnnouncementItem(record: AnnouncementRecord): AnnouncementItem {
  const content = getTrimmedStringOrEmpty(record.detail);
  const imageUrl = getTrimmedStringOrEmpty(record.listImageUrl) || undefined;
  const detailImages = collectImageUrls({ imageUrls: record.detailImageUrls });
  return {
    id: String(record.id),
    title: getTrimmedStringOrEmpty(record.title),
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
    .filter(({ id }) => getTrimmedStringOrEmpty(id) !== '')
    .map(toAnnouncementItem)
    .sort((a, b) => b.createdAt - a.createdAt);
