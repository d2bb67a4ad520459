import { memo } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import type { Contact } from '@/model';
import type { PressPoint } from '@/ui/kit/menu/getMenuGestureProps';
import { ContactAvatar } from './ContactAvatar';
import { ConversationRow, type RowProps } from './ConversationRow';
import { MoneyTags, ReviewTag } from './ConversationTags';
import { getConversationName, isPinned, isPreviewKnown } from './listConversations';

interface ContactRowProps extends RowProps {
  contact: Contact;
  onPress: (contact: Contact) => void;
  onOpenMenu: (contact: Contact, at: PressPoint) => void;
}

/** The row of a role or of the official announcements. */
export const ContactRow = memo(function ContactRow({
  contact,
  unreadCount,
  showsPicture,
  today,
  t,
  onPress,
  onOpenMenu,
}: ContactRowProps) {
  return (
    <ConversationRow
      id={contact.id}
      picture={
        <ContactAvatar
          contact={contact}
          unreadCount={unreadCount}
          showsPicture={showsPicture}
          t={t}
        />
      }
      name={getConversationName(contact, t)}
      marks={
        <>
          <View
            className={cn(
              'h-2 w-2 shrink-0 rounded-full',
              contact.isBusy ? 'bg-cancel' : 'bg-success',
            )}
          />
          <ReviewTag contact={contact} t={t} />
        </>
      }
      time={contact.lastMessageTime}
      preview={
        isPreviewKnown(contact) ? (
          <>
            <MoneyTags contact={contact} t={t} />
            {contact.lastMessage || t('暂无消息')}
          </>
        ) : undefined
      }
      isPinned={isPinned(contact)}
      today={today}
      t={t}
      onPress={() => onPress(contact)}
      onOpenMenu={(at) => onOpenMenu(contact, at)}
    />
  );
});
