import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { getConversationName, isPinned } from '../listConversations';
import { ChatMenu, type MenuPlace } from './ChatMenu';
import { askToDeleteContact } from './deleteContact';
import { setContactPinned } from './pinContact';

export function ContactMenu({ contact, ...place }: MenuPlace & { contact: Contact }) {
  const { t } = useTranslation();
  return (
    <ChatMenu
      {...place}
      name={getConversationName(contact, t)}
      isPinned={isPinned(contact)}
      onPin={(pinned) => setContactPinned(contact, pinned)}
      onDelete={() => askToDeleteContact(contact)}
    />
  );
}
