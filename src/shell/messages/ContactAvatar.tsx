import type { TFunction } from 'i18next';
import { View } from 'react-native';
import type { Contact } from '@/model';
import { Avatar } from '@/ui/kit/shared/Avatar';
import { AvatarInitial } from '@/ui/kit/shared/AvatarInitial';
import { isOfficialAssistant } from './listConversations';
import { OfficialAnnouncementAvatar } from './OfficialAnnouncementAvatar';
import { UnreadBadge } from './UnreadBadge';

interface ContactAvatarProps {
  contact: Contact;
  unreadCount: number;
  /** Until then the role's initial holds the place of the picture. */
  showsPicture: boolean;
  t: TFunction;
}

/** A role's picture with the marks of its chat. */
export function ContactAvatar({ contact, unreadCount, showsPicture, t }: ContactAvatarProps) {
  const picture = () => {
    if (isOfficialAssistant(contact)) return <OfficialAnnouncementAvatar />;
    if (!showsPicture) return <AvatarInitial name={contact.name} size={42} />;
    return <Avatar uri={contact.avatar} size={42} name={contact.name} />;
  };
  return (
    <View className="h-[42px] w-[42px] rounded-full bg-text/5">
      {picture()}
      {contact.blockedByUser ? (
        <View className="absolute inset-0 rounded-full bg-cancel/50" />
      ) : null}
      {unreadCount > 0 ? <UnreadBadge count={unreadCount} t={t} /> : null}
    </View>
  );
}
