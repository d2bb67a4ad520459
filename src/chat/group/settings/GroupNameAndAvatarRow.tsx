import { router } from 'expo-router';
import { View } from 'react-native';
import type { ChatGroup } from '@/model';
import { Arrow } from '@/ui/icons';
import { ThemedText, useAppWidth } from '@/ui/kit';
import type { GroupAnalyticsInfo } from '../../message/MessageContext';
import { GroupAvatar } from '../avatar/GroupAvatar';
import { GroupSettingRow } from './GroupSettingRow';

/**
 * The minimum screen width, in points, at which the row shows the group's name beside the avatar.
 */
const MIN_WIDTH_FOR_NAME = 350;

/** A row that shows the group's name and avatar, and opens a page to change them. */
export function GroupNameAndAvatarRow({
  group,
  groupInfo,
}: {
  group: ChatGroup;
  groupInfo: GroupAnalyticsInfo;
}) {
  const isNameShown = useAppWidth() >= MIN_WIDTH_FOR_NAME;
  return (
    <GroupSettingRow
      groupInfo={groupInfo}
      icon="role"
      titleKey="群名称与头像"
      content="group_name_settings"
      sourcePage=""
      right={
        <View aria-hidden className="shrink flex-row items-center gap-2">
          <GroupAvatar group={group} size={24} />
          {isNameShown ? (
            <ThemedText
              type="comment"
              numberOfLines={1}
              className="max-w-[88px] shrink text-text/70"
            >
              {group.name}
            </ThemedText>
          ) : null}
          <View className="shrink-0">
            <Arrow />
          </View>
        </View>
      }
      onPress={() =>
        router.navigate({ pathname: '/chat/group/group-info', params: { id: group.id } })
      }
    />
  );
}
