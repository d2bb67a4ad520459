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

const FRESH_FOR_MS = 30_000;
const NONE: AnnouncementItem[] = [];

export function useAnnouncements() {
  const { data = NONE, ...query } = useQuery({
    queryKey: [queryKeys.officialChat],
    queryFn: async () => toAnnouncementItems((await getAllAnnouncements()).announcements),
    staleTime: FRESH_FOR_MS,
  });
  const { isLoading, isSuccess, isError, isPaused, refetch } = query;
  return { announcements: data, isLoading, isSuccess, isError, isPaused, refetch };
}

function markAllRead(announcements: AnnouncementItem[]): void {
  markOfficialAnnouncementsRead(announcements);
  clearUnread(OFFICIAL_ASSISTANT_ID);
}

function showUnread(announcements: AnnouncementItem[]): void {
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
function useOwnLanguage(refetch: () => unknown): void {
  const { language } = useTranslation();
  const writtenIn = useRef(language);
  useEffect(() => {
    if (writtenIn.current === language) return;
    writtenIn.current = language;
    void refetch();
  }, [language, refetch]);
}

/** Updates the assistant's preview and unread count when the announcements change. */
export function useOfficialAnnouncementUnread({ markAsRead = false } = {}) {
  const feed = useAnnouncements();
  const { announcements, isSuccess, refetch } = feed;
  useOwnLanguage(refetch);
  const assistant = useAtomValue(contactsAtom).find(({ id }) => id === OFFICIAL_ASSISTANT_ID);
  const { lastMessage, lastMessageTime } = assistant ?? {};

  useEffect(() => {
    if (!isSuccess) return;
    if (markAsRead) markAllRead(announcements);
    else showUnread(announcements);
  }, [announcements, isSuccess, markAsRead, lastMessage, lastMessageTime]);

  return feed;
}
