import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { Contact } from '@/model';
import { PinIcon, TrashIcon } from '@/ui/icons';
import { PressMenu, type ScreenPoint } from '@/ui/kit';
import { getConversationName, isPinned } from '../listConversations';
import { askToDeleteContact } from './deleteContact';
import { setContactPinned } from './pinContact';

interface ContactMenuProps {
  contact: Contact;
  at: ScreenPoint;
  /** The chat's row once more. */
  row: ReactNode;
  onClose: () => void;
}

/** What can be done with a chat from the list. */
export function ContactMenu({ contact, at, row, onClose }: ContactMenuProps) {
  const { t } = useTranslation();
  const pinned = isPinned(contact);
  return (
    <PressMenu
      label={getConversationName(contact, t)}
      at={at}
      lifted={row}
      onClose={onClose}
      items={[
        {
          text: t(pinned ? '取消置顶' : '置顶'),
          icon: <PinIcon isStruckOut={pinned} />,
          onPress: () => setContactPinned(contact, !pinned),
        },
        {
          text: t('删除'),
          icon: <TrashIcon />,
          isDestructive: true,
          onPress: () => askToDeleteContact(contact),
        },
      ]}
    />
  );
}
