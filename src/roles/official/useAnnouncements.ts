import { useQuery } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useTranslation } from '@/core/i18n/useTranslation';
import { queryKeys } from '@/core/query';
import { contactsAtom, getContacts, setContacts, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { clearUnread, setUnreadCount } from '../unread/unreadCounts';
import {
  getAllAnnouncements,
  toAnnouncementItems,
  type AnnouncementItem,
} from './announcementItems';
import { syncOfficialAnnouncementContact } from './assistantEntry';
import { defaultAssistant } from './defaultAssistant';
import {
  getOfficialAnnouncementsLastReadAt,
  getUnreadAnnouncements,
  markOfficialAnnouncementsRead,
} from './readMarker';

const STALE_TIME_MS = 30_000;
const NO_ANNOUNCEMENTS: AnnouncementItem[] = [];

export function useAnnouncements() {
  const { data = NO_ANNOUNCEMENTS, ...query } = useQuery({
    queryKey: [queryKeys.officialChat],
    queryFn: async () => toAnnouncementItems((await getAllAnnouncements()).announcements),
    staleTime: STALE_TIME_MS,
  });
  const { isLoading, isSuccess, isError, isPaused, refetch } = query;
  return { announcements: data, isLoading, isSuccess, isError, isPaused, refetch };
}

function markAllAnnouncementsRead(announcements: AnnouncementItem[]): void {
  markOfficialAnnouncementsRead(announcements);
  clearUnread(OFFICIAL_ASSISTANT_ID);
}

function showUnreadAnnouncements(announcements: AnnouncementItem[]): void {
  const unread = getUnreadAnnouncements(announcements, getOfficialAnnouncementsLastReadAt());
  const contacts = getContacts();
  const synced = syncOfficialAnnouncementContact(
    contacts,
    announcements[0],
    defaultAssistant,
    unread.length > 0,
  );
  if (synced !== contacts) setContacts(() => synced);
  setUnreadCount(OFFICIAL_ASSISTANT_ID, unread.length);
}

/**
 * Fetches the announcements again when the language changes, because the server translates them.
 */
function useRefetchOnLanguageChange(refetch: () => unknown): void {
  const { language } = useTranslation();
  const fetchedLanguage = useRef(language);
  useEffect(() => {
    if (fetchedLanguage.current === language) return;
    fetchedLanguage.current = language;
    void refetch();
  }, [language, refetch]);
}

/** Updates the assistant's preview and unread count when the announcements change. */
export function useOfficialAnnouncementUnread({ markAsRead = false } = {}) {
  const announcementsQuery = useAnnouncements();
  const { announcements, isSuccess, refetch } = announcementsQuery;
  useRefetchOnLanguageChange(refetch);
  const assistant = useAtomValue(contactsAtom).find(({ id }) => id === OFFICIAL_ASSISTANT_ID);
  const { lastMessage, lastMessageTime } = assistant ?? {};

  useEffect(() => {
    if (!isSuccess) return;
    if (markAsRead) markAllAnnouncementsRead(announcements);
    else showUnreadAnnouncements(announcements);
  }, [announcements, isSuccess, markAsRead, lastMessage, lastMessageTime]);

  return announcementsQuery;
}
