import type { QueryClient } from '@tanstack/react-query';
import { queryKeys } from '@/core/query/queryKeys';
import type { AnnouncementItem } from './announcementItems';

export const ANNOUNCEMENTS_QUERY_KEY = [queryKeys.officialChat];

/** Returns the announcements, or undefined until `useAnnouncements` has fetched them. */
export const getCachedAnnouncements = (client: QueryClient) =>
  client.getQueryData<AnnouncementItem[]>(ANNOUNCEMENTS_QUERY_KEY);
