import { useEffect } from 'react';
import { getContacts, setContacts } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID } from '@/model';
import { useContact } from '@/roles/contacts';
import {
  defaultAssistant,
  syncOfficialAnnouncementContact,
  type AnnouncementItem,
} from '@/roles/official';

/** Keeps the assistant's entry in the list of chats in step with the newest announcement. */
export function useOfficialAssistant(latest?: AnnouncementItem): void {
  const { contact, updateContact } = useContact(OFFICIAL_ASSISTANT_ID);
  const isBlocked = contact?.blockedByUser;

  useEffect(() => {
    // Nobody can write to it, so nobody could make up with it either.
    if (isBlocked) updateContact('blockedByUser', false);
  }, [isBlocked, updateContact]);

  useEffect(() => {
    const contacts = getContacts();
    const synced = syncOfficialAnnouncementContact(contacts, latest, defaultAssistant, false);
    if (synced !== contacts) setContacts(() => synced);
  }, [latest, contact]);
}
