import { memo } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import type { Contact } from '@/model';
import type { PressPoint } from '@/ui/kit/menu/openMenuAtPress';
import { ContactAvatar } from './ContactAvatar';
import { ChatRowLayout, type SharedConversationRowProps } from './ChatRowLayout';
import { RedPacketAndTransferTags, ReviewStatusTag } from './ConversationTags';
import { getConversationName, isChatPreviewReady, isPinned } from './listConversations';

interface ContactRowProps extends SharedConversationRowProps {
  contact: Contact;
  onPress: (contact: Contact) => void;
  onOpenMenu: (contact: Contact, at: PressPoint) => void;
}

/** The row of a role or of the official announcements. */
export const ContactRow = memo(function ContactRow({
  contact,
  unreadCount,
  shouldShowImage,
  today,
  t,
  onPress,
  onOpenMenu,
}: ContactRowProps) {
  return (
    <ChatRowLayout
      id={contact.id}
      avatar={
        <ContactAvatar
          contact={contact}
          unreadCount={unreadCount}
          shouldShowImage={shouldShowImage}
          t={t}
        />
      }
      name={getConversationName(contact, t)}
      tags={
        <>
          <View
            className={cn(
              'h-2 w-2 shrink-0 rounded-full',
              contact.isBusy ? 'bg-cancel' : 'bg-success',
            )}
          />
          <ReviewStatusTag contact={contact} t={t} />
        </>
      }
      time={contact.lastMessageTime}
      preview={
        isChatPreviewReady(contact) ? (
          <>
            <RedPacketAndTransferTags contact={contact} t={t} />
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
