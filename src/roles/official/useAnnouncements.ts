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
} from './unreadAnnouncements';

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

/** Updates the preview and the unread count of the official assistant in the list of chats. */
function showLatestAnnouncementInChatList(announcements: AnnouncementItem[]): void {
  const unread = getUnreadAnnouncements(announcements, getOfficialAnnouncementsLastReadAt());
  const contacts = getContacts();
  // If the preview is already correct, this returns the same array.
  const synced = syncOfficialAnnouncementContact(
    contacts,
    announcements[0],
    defaultAssistant,
    unread.length > 0,
  );
  if (synced !== contacts) setContacts(() => synced);
  setUnreadCount(OFFICIAL_ASSISTANT_ID, unread.length);
}

function markAllAnnouncementsRead(announcements: AnnouncementItem[]): void {
  markOfficialAnnouncementsRead(announcements);
  clearUnread(OFFICIAL_ASSISTANT_ID);
}

/**
 * Fetches the announcements again when the language changes, because the server translates them.
 * The language is not part of the query's key, so that the old texts stay if the request fails.
 */
function useRefetchOnLanguageChange(isLoading: boolean, refetch: () => unknown): void {
  const { language } = useTranslation();
  const requestedLanguage = useRef(language);
  useEffect(() => {
    // The first request may return texts in the old language. While it is in flight, `refetch`
    // sends no new request, so refetch only after the first request has ended.
    if (isLoading || requestedLanguage.current === language) return;
    requestedLanguage.current = language;
    void refetch();
  }, [isLoading, language, refetch]);
}

/**
 * Fetches the official announcements, and keeps the official assistant in the list of chats up to
 * date: shows the latest announcement as its last message, and the number of unread announcements.
 *
 * Set `markAsRead` in the screen that displays the announcements. This hook then marks all
 * announcements as read, and does not update the last message. To only fetch the announcements, use
 * `useAnnouncements`.
 */
export function useOfficialAnnouncementUnread({ markAsRead = false } = {}) {
  const announcementsQuery = useAnnouncements();
  const { announcements, isLoading, isSuccess, refetch } = announcementsQuery;
  useRefetchOnLanguageChange(isLoading, refetch);

  const assistant = useAtomValue(contactsAtom).find(({ id }) => id === OFFICIAL_ASSISTANT_ID);
  const { lastMessage, lastMessageTime } = assistant ?? {};
  useEffect(() => {
    if (!isSuccess) return;
    if (markAsRead) markAllAnnouncementsRead(announcements);
    else showLatestAnnouncementInChatList(announcements);
    // Older data from the server can replace the assistant's last message. This effect then runs
    // again and corrects it.
  }, [announcements, isSuccess, markAsRead, lastMessage, lastMessageTime]);
  return announcementsQuery;
}
