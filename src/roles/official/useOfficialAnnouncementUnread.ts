import { useEffect } from 'react';
import { contactsAtom, getContacts, setContacts, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { clearUnread, setUnreadCount } from '../unread/unreadCounts';
import type { AnnouncementItem } from './announcementItems';
import { syncOfficialAnnouncementContact } from './assistantEntry';
import { defaultAssistant } from './defaultAssistant';
import {
  getOfficialAnnouncementsLastReadAt,
  getUnreadAnnouncements,
  markOfficialAnnouncementsRead,
} from './unreadAnnouncements';
import { useAnnouncements } from './useAnnouncements';

/**
 * Shows the latest announcement and the number of unread announcements in the list of chats.
 * Changes nothing if the list already shows them.
 */
function showAnnouncementsInChatList(announcements: AnnouncementItem[]): void {
  const unread = getUnreadAnnouncements(announcements, getOfficialAnnouncementsLastReadAt());
  const contacts = getContacts();
  const updatedContacts = syncOfficialAnnouncementContact(
    contacts,
    announcements[0],
    defaultAssistant,
    unread.length > 0,
  );
  if (updatedContacts !== contacts) setContacts(() => updatedContacts);
  setUnreadCount(OFFICIAL_ASSISTANT_ID, unread.length);
}

function markAnnouncementsRead(announcements: AnnouncementItem[]): void {
  markOfficialAnnouncementsRead(announcements);
  clearUnread(OFFICIAL_ASSISTANT_ID);
}

/**
 * Fetches the official announcements. By default, shows the latest announcement and the number of
 * unread announcements in the list of chats. With `markAsRead`, marks all announcements as read
 * instead.
 */
export function useOfficialAnnouncementUnread({ markAsRead = false } = {}) {
  const query = useAnnouncements();
  const { announcements, isSuccess } = query;
  const assistant = useAtomValue(contactsAtom).find(({ id }) => id === OFFICIAL_ASSISTANT_ID);
  const { lastMessage, lastMessageTime } = assistant ?? {};

  const handleAnnouncements = markAsRead ? markAnnouncementsRead : showAnnouncementsInChatList;
  useEffect(() => {
    if (isSuccess) handleAnnouncements(announcements);
    // Run this effect again when `lastMessage` or `lastMessageTime` changes, because older data
    // from the server may have replaced the latest announcement in the list of chats.
  }, [announcements, isSuccess, handleAnnouncements, lastMessage, lastMessageTime]);
  return query;
}
