import type { QueryClient } from '@tanstack/react-query';
import { queryKeys } from '@/core/query/queryKeys';
import type { AnnouncementItem } from './announcementItems';

/** The content of the query cache under `ANNOUNCEMENTS_QUERY_KEY`. */
export interface FetchedAnnouncements {
  items: AnnouncementItem[];
  /** The language into which the server has translated the announcements. */
  language: string;
}

export const ANNOUNCEMENTS_QUERY_KEY = [queryKeys.officialChat];

/** Returns the announcements, or undefined until `useAnnouncements` has fetched them. */
export const getCachedAnnouncements = (client: QueryClient): AnnouncementItem[] | undefined =>
  client.getQueryData<FetchedAnnouncements>(ANNOUNCEMENTS_QUERY_KEY)?.items;
