import { memo } from 'react';
import { View } from 'react-native';
import { GroupAvatar } from '@/chat/group/avatar/GroupAvatar';
import type { ChatGroup } from '@/model';
import type { PressPoint } from '@/ui/kit/menu/openMenuAtPress';
import { ChatRowLayout, type SharedConversationRowProps } from './ChatRowLayout';
import { formatGroupPreview } from './formatGroupPreview';
import { isPinned } from './listConversations';
import { UnreadBadge } from './UnreadBadge';

interface GroupListItemProps extends SharedConversationRowProps {
  group: ChatGroup;
  onPress: (group: ChatGroup) => void;
  onOpenMenu: (group: ChatGroup, at: PressPoint) => void;
}

export const GroupListItem = memo(function GroupListItem({
  group,
  unreadCount,
  shouldShowImage,
  today,
  t,
  onPress,
  onOpenMenu,
}: GroupListItemProps) {
  return (
    <ChatRowLayout
      id={group.id}
      avatar={
        <View className="h-[42px] w-[42px] rounded-full bg-text/5">
          {shouldShowImage ? <GroupAvatar group={group} size={42} /> : null}
          {unreadCount > 0 ? <UnreadBadge count={unreadCount} t={t} /> : null}
        </View>
      }
      name={group.name}
      time={group.lastMessageTime}
      preview={formatGroupPreview(group, t)}
      isPinned={isPinned(group)}
      today={today}
      t={t}
      onPress={() => onPress(group)}
      onOpenMenu={(at) => onOpenMenu(group, at)}
    />
  );
});
