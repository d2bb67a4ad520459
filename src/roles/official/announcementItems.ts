import { apiClient } from '@/core/api';
import { toWords } from '@/core/app';

/** An announcement as the server sends it. */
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
  /** The picture in the list. */
  imageUrl?: string;
  imageUrls: string[];
  /** Milliseconds; 0 when unknown. */
  createdAt: number;
}

/** Smaller numbers are seconds. */
const FIRST_MILLISECONDS = 1_000_000_000_000;

export const getAllAnnouncements = () =>
  apiClient.get<{ announcements?: AnnouncementRecord[] }>('/v1/announcements/all');

export function parseAnnouncementSendTime(time: unknown): number {
  if (typeof time === 'number') {
    if (!Number.isFinite(time)) return 0;
    return time < FIRST_MILLISECONDS ? time * 1000 : time;
  }
  const text = toWords(time);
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
  const urls = [imageUrl, imageUrls, images].flat().map(toWords);
  return [...new Set(urls.filter(Boolean))];
}

export function toAnnouncementItem(record: AnnouncementRecord): AnnouncementItem {
  const content = toWords(record.detail);
  const imageUrl = toWords(record.listImageUrl) || undefined;
  const detailImages = collectImageUrls({ imageUrls: record.detailImageUrls });
  return {
    id: String(record.id),
    title: toWords(record.title),
    summary: content,
    content,
    imageUrl,
    imageUrls: detailImages.length > 0 ? detailImages : collectImageUrls({ imageUrl }),
    createdAt: parseAnnouncementSendTime(record.sendTime),
  };
}

/** Newest first. What has no id cannot be opened and is left out. */
export const toAnnouncementItems = (records?: AnnouncementRecord[] | null): AnnouncementItem[] =>
  (records ?? [])
    .filter(({ id }) => toWords(id) !== '')
    .map(toAnnouncementItem)
    .sort((a, b) => b.createdAt - a.createdAt);
