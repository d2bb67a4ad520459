import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import {
  atomStore,
  getGroupById,
  groupsAtom,
  tempGroupMembersAtom,
  useAtomValue,
} from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact, type RoleSummary } from '@/model';
import { isSourceDeleted } from '@/roles/contacts';
import { useGroupAvatarAudit, type CreateGroupAvatarFunction } from '../avatar/useGroupAvatarAudit';
import { GROUP_MEMBER_LIMIT } from '../records/groupConstants';
import { BusyOverlay } from './BusyOverlay';
import { FriendSelectorPage } from './FriendSelectorPage';
import { useCreateGroup } from './useCreateGroup';
import { useInviteRoles } from './useInviteRoles';

/** The page's name in analytics, also when the user adds roles to an existing group. */
const PAGE_NAME = 'CREATE_CHAT_GROUP';

function useTrackPageView(groupId?: string): void {
  useFocusEffect(
    useCallback(() => {
      const group = groupId && getGroupById(groupId);
      sensorTrack.setPathname('/chat/group/select-members');
      sensorTrack.pageView({
        group_info: group
          ? buildGroupTrackInfo(group)
          : { title: i18n.t('创建群聊'), type: 'GROUP' },
      });
    }, [groupId]),
  );
}

interface AddMembersState {
  isBusy: boolean;
  busyText: string;
  /** Creates the group, or invites the selected roles to it. Shows failures to the user. */
  submit: (selection: RoleSummary[]) => Promise<void>;
}

/**
 * Returns the function that submits the selected roles. With a `groupId`, invites the roles to that
 * group. Otherwise, creates a new group with the roles.
 */
function useAddMembers(
  groupId: string | undefined,
  {
    createAvatar,
    overLimitToast,
  }: { createAvatar: CreateGroupAvatarFunction; overLimitToast: string },
): AddMembersState {
  const { t } = useTranslation();
  const { isCreating, createGroup } = useCreateGroup(createAvatar);
  const { isInviting, inviteRoles } = useInviteRoles(overLimitToast);
  if (!groupId) {
    return { isBusy: isCreating, busyText: t('正在创建群聊…'), submit: createGroup };
  }
  return {
    isBusy: isInviting,
    busyText: t('正在邀请…'),
    submit: (selection) => inviteRoles(groupId, selection),
  };
}

/** Lets the user select roles for a new group. With a `groupId`, adds them to that group instead. */
export function SelectGroupMembersPage() {
  const { t } = useTranslation();
  const { groupId } = useRouteParams<{ groupId?: string }>();
  const members = useAtomValue(groupsAtom).find(({ id }) => id === groupId)?.members;
  const maxNewMembers = Math.max(0, GROUP_MEMBER_LIMIT - (members?.length ?? 0));
  const overLimitToast = t('最多选择{{count}}个角色', { count: maxNewMembers });
  const { auditGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarAudit();
  const { isBusy, busyText, submit } = useAddMembers(groupId, {
    createAvatar: auditGroupAvatar,
    overLimitToast,
  });
  useTrackPageView(groupId);

  const confirm = async (selection: RoleSummary[]): Promise<void> => {
    // Clear the copy of the selection that `FriendSelectorPage` has stored in this atom. The copy
    // is not needed, because `selection` has the same content.
    atomStore.set(tempGroupMembersAtom, []);
    sensorTrack.click('confirm_role_click', {
      content_info: { content: 'confirm' },
      event_info: { current_page_name: PAGE_NAME },
    });
    await submit(selection);
  };

  const canBeAdded = useCallback(
    (contact: Contact) =>
      !contact.deleted &&
      !isSourceDeleted(contact) &&
      contact.id !== OFFICIAL_ASSISTANT_ID &&
      !members?.some(({ roleId }) => roleId === contact.id),
    [members],
  );

  return (
    <View className="flex-1">
      <FriendSelectorPage
        title={t('选择群成员')}
        trackPageName={PAGE_NAME}
        testIdPrefix="group-select-members"
        friendItemHeight={64}
        maxFriends={maxNewMembers}
        contactFilter={canBeAdded}
        selectionAtom={tempGroupMembersAtom}
        overLimitToast={overLimitToast}
        onConfirm={confirm}
      />
      {/* Draws the avatar of a new group. Always invisible. */}
      <GroupAvatarAuditComponent />
      <BusyOverlay visible={isBusy} text={busyText} />
    </View>
  );
}
