import { useQuery } from '@tanstack/react-query';
import { i18n } from '@/core/i18n';
import { queryClient } from '@/core/query';
import {
  getAllAnnouncements,
  toAnnouncementItems,
  type AnnouncementItem,
} from './announcementItems';
import { ANNOUNCEMENTS_QUERY_KEY } from './cachedAnnouncements';

const STALE_TIME_MS = 30_000;
const NO_ANNOUNCEMENTS: AnnouncementItem[] = [];

/** Fetches the announcements. Repeats the request if the app's language changes in the meantime. */
async function fetchAnnouncements(): Promise<AnnouncementItem[]> {
  const { language } = i18n;
  const { announcements } = await getAllAnnouncements();
  return i18n.language === language ? toAnnouncementItems(announcements) : fetchAnnouncements();
}

// The server translates the announcements, so fetch them again in the new language. In the
// meantime, screens show the old translations.
i18n.on('languageChanged', () => {
  void queryClient.invalidateQueries({ queryKey: ANNOUNCEMENTS_QUERY_KEY });
});

/** Fetches the official announcements, newest first. */
export function useAnnouncements() {
  const { data, isLoading, isFetching, isSuccess, isError, refetch } = useQuery({
    queryKey: ANNOUNCEMENTS_QUERY_KEY,
    queryFn: fetchAnnouncements,
    staleTime: STALE_TIME_MS,
  });
  const announcements = data ?? NO_ANNOUNCEMENTS;
  return { announcements, isLoading, isFetching, isSuccess, isError, refetch };
}
