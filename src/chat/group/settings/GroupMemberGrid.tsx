import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import type { GroupMember } from '@/model';
import { GroupMembersGround, PlusIcon } from '@/ui/icons';
import { Avatar, Button, READABLE_PINK, ThemedText, useColumnWidth } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { GROUP_MEMBER_LIMIT, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';

/** Faces side by side. Where the screen is narrower, there are always three. */
const ONE_ROW = 5;
const USUAL_WIDTH = 350;

const PLACE = 'items-center gap-1.5';

function InviteTile({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const pink = READABLE_PINK[useTheme().colorScheme];
  return (
    <Button className={`flex-col ${PLACE}`} accessibilityLabel={t('邀请')} onPress={onPress}>
      <View className="h-[60px] w-[60px] items-center justify-center rounded-full bg-white/80 dark:bg-white/10">
        <PlusIcon size={16} color={pink} />
      </View>
      <ThemedText type="comment" numberOfLines={1} color={pink}>
        {t('邀请')}
      </ThemedText>
    </Button>
  );
}

interface GroupMemberGridProps {
  members: readonly GroupMember[];
  /** Those of a group that came from the server may not be known yet. */
  areKnown: boolean;
  /** Lets the user choose more roles for the group, as long as it has room. */
  onInvite: () => void;
}

/** Who is in the group. The user comes last, and after them who may join. */
export function GroupMemberGrid({ members, areKnown, onInvite }: GroupMemberGridProps) {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const faces = [
    ...members.map(({ roleId, name, avatar }) => ({ id: roleId, name, avatar })),
    { id: GROUP_SELF_MEMBER_ID, name: profile.name || t('我'), avatar: profile.avatar },
  ];
  const hasRoom = areKnown && members.length < GROUP_MEMBER_LIMIT;
  const count = faces.length + Number(hasRoom);
  const mostInRow = useColumnWidth() < USUAL_WIDTH ? 3 : ONE_ROW;
  const columns = count > mostInRow ? 3 : count;
  const place = { width: `${100 / columns}%` } as const;
  return (
    <View className="overflow-hidden rounded-3xl px-3 pb-4 pt-[18px]">
      <GroupMembersGround isTall={count > columns} />
      <View role="list" className="flex-row flex-wrap justify-center gap-y-3.5">
        {faces.map(({ id, name, avatar }) => (
          <View key={id} role="listitem" className={`px-1 ${PLACE}`} style={place}>
            <View className="h-[60px] w-[60px] items-center justify-center rounded-full bg-surface">
              <Avatar uri={avatar} size={56} name={name} />
            </View>
            <ThemedText type="comment" numberOfLines={1} className="max-w-full">
              {name}
            </ThemedText>
          </View>
        ))}
        {hasRoom ? (
          <View role="listitem" className="items-center px-1" style={place}>
            <InviteTile onPress={onInvite} />
          </View>
        ) : null}
      </View>
    </View>
  );
}
