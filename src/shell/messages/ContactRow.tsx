import type { TFunction } from 'i18next';
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { Contact } from '@/model';
import { prepareChat } from '@/roles/openChat';
import { menuGestures, type ScreenPoint } from '@/ui/kit/menu/menuGestures';
import { formatListTimestamp } from '@/ui/kit/shared/formatListTimestamp';
import { ContactAvatar } from './ContactAvatar';
import { MoneyTags, ReviewTag } from './ConversationTags';
import { getConversationName, isPinned, isPreviewKnown } from './listConversations';

interface ContactRowProps {
  contact: Contact;
  unreadCount: number;
  showsPicture: boolean;
  /** Any time of the present day; times are told from it. */
  today: number;
  /** Handed down, because a hook in each row and tag would be felt at the start. */
  t: TFunction;
  onPress: (contact: Contact) => void;
  onOpenMenu: (contact: Contact, at: ScreenPoint) => void;
}

export const ContactRow = memo(function ContactRow({
  contact,
  unreadCount,
  showsPicture,
  today,
  t,
  onPress,
  onOpenMenu,
}: ContactRowProps) {
  const prepare = () => prepareChat(contact.id);
  return (
    <Pressable
      accessibilityRole="button"
      testID="chat-row"
      onHoverIn={prepare}
      onPressIn={prepare}
      onPress={() => onPress(contact)}
      {...menuGestures((at) => onOpenMenu(contact, at))}
      className={cn(
        'flex-row items-center gap-3 px-4 py-3 hover:bg-text/5 focus-visible:-outline-offset-2 active:bg-text/10',
        isPinned(contact) && 'bg-primary/10',
      )}
    >
      <ContactAvatar
        contact={contact}
        unreadCount={unreadCount}
        showsPicture={showsPicture}
        t={t}
      />
      <View className="min-w-0 flex-1 gap-0.5">
        <View className="flex-row items-center gap-1.5">
          <Text
            numberOfLines={1}
            className="shrink text-[16px] font-medium leading-[22px] text-text"
          >
            {getConversationName(contact, t)}
          </Text>
          <View
            className={cn(
              'h-2 w-2 shrink-0 rounded-full',
              contact.isBusy ? 'bg-cancel' : 'bg-success',
            )}
          />
          <ReviewTag contact={contact} t={t} />
          {contact.lastMessageTime ? (
            <Text className="ml-auto shrink-0 pl-2 text-[12px] leading-4 text-text/70">
              {formatListTimestamp(contact.lastMessageTime, t, today)}
            </Text>
          ) : null}
        </View>
        {isPreviewKnown(contact) ? (
          <Text numberOfLines={1} className="text-[13px] leading-[18px] text-text/70">
            <MoneyTags contact={contact} t={t} />
            {contact.lastMessage || t('暂无消息')}
          </Text>
        ) : (
          <View className="my-[5px] h-2 w-1/2 rounded-full bg-text/10" />
        )}
      </View>
    </Pressable>
  );
});
