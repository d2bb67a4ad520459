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
  /** Whether to show the avatar image. If false, shows the first letter of the role's name. */
  shouldShowImage: boolean;
  t: TFunction;
}

/**
 * The avatar of a role, with the number of unread messages. Grey if the user has blocked the role.
 */
export function ContactAvatar({ contact, unreadCount, shouldShowImage, t }: ContactAvatarProps) {
  const renderAvatar = () => {
    if (isOfficialAssistant(contact)) return <OfficialAnnouncementAvatar />;
    if (!shouldShowImage) return <AvatarInitial name={contact.name} size={42} />;
    return <Avatar uri={contact.avatar} size={42} name={contact.name} />;
  };
  return (
    <View className="h-[42px] w-[42px] rounded-full bg-text/5">
      {renderAvatar()}
      {contact.blockedByUser ? (
        <View className="absolute inset-0 rounded-full bg-cancel/50" />
      ) : null}
      {unreadCount > 0 ? <UnreadBadge count={unreadCount} t={t} /> : null}
    </View>
  );
}
