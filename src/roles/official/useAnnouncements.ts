import { useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { i18n } from '@/core/i18n';
import { useTranslation } from '@/core/i18n/useTranslation';
import {
  getAllAnnouncements,
  toAnnouncementItems,
  type AnnouncementItem,
} from './announcementItems';
import { ANNOUNCEMENTS_QUERY_KEY, type FetchedAnnouncements } from './cachedAnnouncements';

const STALE_TIME_MS = 30_000;
const NO_ANNOUNCEMENTS: AnnouncementItem[] = [];

/** Fetches the announcements. Repeats the request if the app's language changes in the meantime. */
async function fetchAnnouncements(): Promise<FetchedAnnouncements> {
  const { language } = i18n;
  const { announcements } = await getAllAnnouncements();
  if (i18n.language !== language) return fetchAnnouncements();
  return { items: toAnnouncementItems(announcements), language };
}

/**
 * Fetches the official announcements, newest first. After a change of the app's language, fetches
 * the translated announcements, and returns the old ones until then.
 */
export function useAnnouncements() {
  const { language } = useTranslation();
  const { data, isLoading, isSuccess, isError, isPaused, refetch } = useQuery({
    queryKey: ANNOUNCEMENTS_QUERY_KEY,
    queryFn: fetchAnnouncements,
    staleTime: STALE_TIME_MS,
  });
  const fetchedLanguage = data?.language;
  useEffect(() => {
    const isTranslationMissing = fetchedLanguage !== undefined && fetchedLanguage !== language;
    // Several screens can use this hook at the same time, so do not cancel their request.
    if (isTranslationMissing) void refetch({ cancelRefetch: false });
  }, [fetchedLanguage, language, refetch]);

  const announcements = data?.items ?? NO_ANNOUNCEMENTS;
  return { announcements, isLoading, isSuccess, isError, isPaused, refetch };
}
