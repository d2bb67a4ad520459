import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { isPinned } from '../listConversations';
import { askToDeleteContact } from './deleteContact';
import { setContactPinned } from './pinContact';
import type { ScreenPoint } from './pointer';
import { PressMenu } from './PressMenu';

interface ContactMenuProps {
  contact: Contact;
  at: ScreenPoint;
  onClose: () => void;
}

/** What can be done with a chat from the list. */
export function ContactMenu({ contact, at, onClose }: ContactMenuProps) {
  const { t } = useTranslation();
  const pinned = isPinned(contact);
  return (
    <PressMenu
      label={contact.name}
      at={at}
      onClose={onClose}
      items={[
        {
          text: t(pinned ? '取消置顶' : '置顶'),
          onPress: () => setContactPinned(contact, !pinned),
        },
        { text: t('删除'), isDestructive: true, onPress: () => askToDeleteContact(contact) },
      ]}
    />
  );
}
