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
 * Keeps the official assistant in the list of chats up to date: its preview shows the latest
 * announcement. Stores the preview in the assistant's record, because the list shows the stored
 * previews of all contacts.
 */
function useShowLatestAnnouncementInChatList(
  announcements: AnnouncementItem[],
  isEnabled: boolean,
): void {
  const assistant = useAtomValue(contactsAtom).find(({ id }) => id === OFFICIAL_ASSISTANT_ID);
  const { lastMessage, lastMessageTime } = assistant ?? {};
  // If older data from the server replaces the preview, this effect runs again and corrects the
  // preview. A correct preview stays unchanged, so there is no endless loop.
  useEffect(() => {
    if (isEnabled) showLatestAnnouncementInChatList(announcements);
  }, [announcements, isEnabled, lastMessage, lastMessageTime]);
}

function useMarkAnnouncementsRead(announcements: AnnouncementItem[], isEnabled: boolean): void {
  useEffect(() => {
    if (!isEnabled) return;
    markOfficialAnnouncementsRead(announcements);
    clearUnread(OFFICIAL_ASSISTANT_ID);
  }, [announcements, isEnabled]);
}

/**
 * Fetches the announcements again when the language changes, because the server translates them.
 * The language is not part of the query's key, so that the old texts stay if the request fails.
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

/**
 * Fetches the official announcements. By default, shows the latest announcement and the unread
 * count in the list of chats. The screen that displays the announcements sets `markAsRead`, which
 * marks all of them as read.
 */
export function useOfficialAnnouncementUnread({ markAsRead = false } = {}) {
  const announcementsQuery = useAnnouncements();
  const { announcements, isSuccess, refetch } = announcementsQuery;
  useRefetchOnLanguageChange(refetch);
  useShowLatestAnnouncementInChatList(announcements, isSuccess && !markAsRead);
  useMarkAnnouncementsRead(announcements, isSuccess && markAsRead);
  return announcementsQuery;
}
