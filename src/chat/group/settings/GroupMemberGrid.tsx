import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import type { GroupMember } from '@/model';
import { GroupMembersGround } from '@/ui/icons';
import { Avatar, ThemedText, useColumnWidth } from '@/ui/kit';
import { GROUP_SELF_MEMBER_ID } from '../records/groupConstants';

/** Faces side by side. Where the screen is narrower, there are always three. */
const ONE_ROW = 5;
const USUAL_WIDTH = 350;

/** Who is in the group. The user comes last. */
export function GroupMemberGrid({ members }: { members: readonly GroupMember[] }) {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const faces = [
    ...members.map(({ roleId, name, avatar }) => ({ id: roleId, name, avatar })),
    { id: GROUP_SELF_MEMBER_ID, name: profile.name || t('我'), avatar: profile.avatar },
  ];
  const mostInRow = useColumnWidth() < USUAL_WIDTH ? 3 : ONE_ROW;
  const columns = faces.length > mostInRow ? 3 : faces.length;
  return (
    <View className="overflow-hidden rounded-3xl px-3 pb-4 pt-[18px]">
      <GroupMembersGround isTall={faces.length > columns} />
      <View role="list" className="flex-row flex-wrap justify-center gap-y-3.5">
        {faces.map(({ id, name, avatar }) => (
          <View
            key={id}
            role="listitem"
            className="items-center gap-1.5 px-1"
            style={{ width: `${100 / columns}%` }}
          >
            <View className="h-[60px] w-[60px] items-center justify-center rounded-full bg-surface">
              <Avatar uri={avatar} size={56} name={name} />
            </View>
            <ThemedText type="comment" numberOfLines={1} className="max-w-full">
              {name}
            </ThemedText>
          </View>
        ))}
      </View>
    </View>
  );
}
