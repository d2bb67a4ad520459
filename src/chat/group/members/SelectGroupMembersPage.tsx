import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import { getGroupById, groupsAtom, tempGroupMembersAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type GroupMember, type RoleSummary } from '@/model';
import { isSourceDeleted } from '@/roles/contacts';
import { OffscreenAvatarRenderer } from '../avatar/OffscreenAvatarRenderer';
import { BusyOverlay } from './BusyOverlay';
import { FriendSelectorPage } from './FriendSelectorPage';
import { countFreePlaces, hasMember } from './inviteMembers';
import { useCreateGroup } from './useCreateGroup';
import { useInviteRoles } from './useInviteRoles';

/** The page's name in analytics, also when the user adds roles to an existing group. */
const PAGE_NAME = 'CREATE_CHAT_GROUP';

const NO_MEMBERS: readonly GroupMember[] = [];

/** Lets the user select roles for a new group. With a `groupId`, adds them to that group instead. */
export function SelectGroupMembersPage() {
  const { groupId } = useRouteParams<{ groupId?: string }>();
  useTrackPageView(groupId);
  return (
    <View className="flex-1">
      {groupId ? <RoleSelectorForGroup groupId={groupId} /> : <RoleSelectorForNewGroup />}
    </View>
  );
}

function useTrackPageView(groupId?: string): void {
  useFocusEffect(
    useCallback(() => {
      const group = groupId ? getGroupById(groupId) : undefined;
      sensorTrack.setPathname('/chat/group/select-members');
      sensorTrack.pageView({
        group_info: group
          ? buildGroupTrackInfo(group)
          : { title: i18n.t('创建群聊'), type: 'GROUP' },
      });
    }, [groupId]),
  );
}

function RoleSelectorForNewGroup() {
  const { t } = useTranslation();
  const { isCreating, createGroup } = useCreateGroup();
  return (
    <>
      <NewMemberSelector members={NO_MEMBERS} onConfirm={createGroup} />
      {/* `createGroup` uses this component to render the new group's avatar. */}
      <OffscreenAvatarRenderer />
      <BusyOverlay visible={isCreating} text={t('正在创建群聊…')} />
    </>
  );
}

function RoleSelectorForGroup({ groupId }: { groupId: string }) {
  const { t } = useTranslation();
  const group = useAtomValue(groupsAtom).find(({ id }) => id === groupId);
  const { isInviting, inviteRoles } = useInviteRoles(groupId);
  return (
    <>
      <NewMemberSelector members={group?.members ?? NO_MEMBERS} onConfirm={inviteRoles} />
      <BusyOverlay visible={isInviting} text={t('正在邀请…')} />
    </>
  );
}

interface NewMemberSelectorProps {
  /** The current members of the group. They are not offered, but count towards the limit. */
  members: readonly GroupMember[];
  onConfirm: (roles: RoleSummary[]) => Promise<void>;
}

function NewMemberSelector({ members, onConfirm }: NewMemberSelectorProps) {
  const { t } = useTranslation();
  const maxNewMembers = countFreePlaces(members);
  const canBeAdded = useCallback(
    (role: Contact) =>
      !role.deleted &&
      !isSourceDeleted(role) &&
      role.id !== OFFICIAL_ASSISTANT_ID &&
      !hasMember(members, role.id),
    [members],
  );
  const confirm = (roles: RoleSummary[]): Promise<void> => {
    sensorTrack.click('confirm_role_click', {
      content_info: { content: 'confirm' },
      event_info: { current_page_name: PAGE_NAME },
    });
    return onConfirm(roles);
  };
  return (
    <FriendSelectorPage
      title={t('选择群成员')}
      trackPageName={PAGE_NAME}
      testIdPrefix="group-select-members"
      friendItemHeight={64}
      maxFriends={maxNewMembers}
      overLimitToast={t('最多选择{{count}}个角色', { count: maxNewMembers })}
      contactFilter={canBeAdded}
      selectionAtom={tempGroupMembersAtom}
      onConfirm={confirm}
    />
  );
}
