import { router } from 'expo-router';
import { View } from 'react-native';
import type { ChatGroup } from '@/model';
import { Arrow } from '@/ui/icons';
import { ThemedText, useColumnWidth } from '@/ui/kit';
import type { GroupInfo } from '../../message/MessageContext';
import { GroupAvatar } from '../avatar/GroupAvatar';
import { GroupRow } from './GroupRow';

/** Where the screen is narrower, only the picture stays. */
const USUAL_WIDTH = 350;

/** Leads to the group's name and picture, and shows both. */
export function GroupIdentityRow({ group, groupInfo }: { group: ChatGroup; groupInfo: GroupInfo }) {
  const hasRoom = useColumnWidth() >= USUAL_WIDTH;
  return (
    <GroupRow
      groupInfo={groupInfo}
      icon="role"
      title="群名称与头像"
      content="group_name_settings"
      sourcePage=""
      right={
        <View aria-hidden className="shrink flex-row items-center gap-2">
          <GroupAvatar group={group} size={24} />
          {hasRoom ? (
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
