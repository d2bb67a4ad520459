import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useProfile } from '@/core/profile';
import type { GroupMember } from '@/model';
import { GroupMembersBackground, PlusIcon } from '@/ui/icons';
import { Avatar, Button, PINK_TEXT_COLORS, ThemedText, useAppWidth } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { GROUP_MEMBER_LIMIT, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';

/**
 * The maximum number of avatars in a row. If the screen is narrower than
 * `MIN_WIDTH_FOR_MAX_COLUMNS`, the maximum is three.
 */
const MAX_COLUMNS = 5;
const MIN_WIDTH_FOR_MAX_COLUMNS = 350;

const TILE_CLASS = 'items-center gap-1.5';

function InviteTile({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  const pink = PINK_TEXT_COLORS[useTheme().colorScheme];
  return (
    <Button className={`flex-col ${TILE_CLASS}`} accessibilityLabel={t('邀请')} onPress={onPress}>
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
  areMembersLoaded: boolean;
  /**
   * Called when the user presses the button to invite roles. The button is hidden if the group is
   * full.
   */
  onInvite: () => void;
}

/** Shows the members, the user and a button to invite more roles. */
export function GroupMemberGrid({ members, areMembersLoaded, onInvite }: GroupMemberGridProps) {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const people = [
    ...members.map(({ roleId, name, avatar }) => ({ id: roleId, name, avatar })),
    { id: GROUP_SELF_MEMBER_ID, name: profile.name || t('我'), avatar: profile.avatar },
  ];
  const canInvite = areMembersLoaded && members.length < GROUP_MEMBER_LIMIT;
  const count = people.length + Number(canInvite);
  const maxColumns = useAppWidth() < MIN_WIDTH_FOR_MAX_COLUMNS ? 3 : MAX_COLUMNS;
  const columns = count > maxColumns ? 3 : count;
  const tileStyle = { width: `${100 / columns}%` } as const;
  return (
    <View className="overflow-hidden rounded-3xl px-3 pb-4 pt-[18px]">
      <GroupMembersBackground isTall={count > columns} />
      <View role="list" className="flex-row flex-wrap justify-center gap-y-3.5">
        {people.map(({ id, name, avatar }) => (
          <View key={id} role="listitem" className={`px-1 ${TILE_CLASS}`} style={tileStyle}>
            <View className="h-[60px] w-[60px] items-center justify-center rounded-full bg-surface">
              <Avatar uri={avatar} size={56} name={name} />
            </View>
            <ThemedText type="comment" numberOfLines={1} className="max-w-full">
              {name}
            </ThemedText>
          </View>
        ))}
        {canInvite ? (
          <View role="listitem" className="items-center px-1" style={tileStyle}>
            <InviteTile onPress={onInvite} />
          </View>
        ) : null}
      </View>
    </View>
  );
}
