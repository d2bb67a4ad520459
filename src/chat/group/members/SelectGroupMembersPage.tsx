import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { View } from 'react-native';
import { buildGroupTrackInfo, sensorTrack } from '@/core/analytics';
import { i18n } from '@/core/i18n';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useRouteParams } from '@/core/routes';
import { getGroupById, groupsAtom, tempGroupMembersAtom, useAtomValue } from '@/core/state';
import { OFFICIAL_ASSISTANT_ID, type Contact } from '@/model';
import { isSourceDeleted } from '@/roles/contacts';
import { useGroupAvatarAudit } from '../avatar/useGroupAvatarAudit';
import { GROUP_MEMBER_LIMIT } from '../records/groupConstants';
import { FriendSelectorPage } from './FriendSelectorPage';
import { useAddSelectedRoles } from './useAddSelectedRoles';
import { BusyOverlay } from './BusyOverlay';

const PAGE_NAME = 'CREATE_CHAT_GROUP';

function usePageView(groupId?: string): void {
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

/** Lets the user select roles for a new group, or for an existing group. */
export function SelectGroupMembersPage() {
  const { t } = useTranslation();
  const { groupId } = useRouteParams<{ groupId: string }>();
  const members = useAtomValue(groupsAtom).find(({ id }) => id === groupId)?.members;
  const overLimitToast = t('最多选择{{count}}个角色', { count: GROUP_MEMBER_LIMIT });
  const { auditGroupAvatar, GroupAvatarAuditComponent } = useGroupAvatarAudit();
  const { isBusy, confirm } = useAddSelectedRoles({ groupId, overLimitToast, auditGroupAvatar });
  usePageView(groupId);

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
        pageName={PAGE_NAME}
        trackPageName={PAGE_NAME}
        testIdPrefix="group-select-members"
        friendItemHeight={64}
        maxFriends={Math.max(0, GROUP_MEMBER_LIMIT - (members?.length ?? 0))}
        contactFilter={canBeAdded}
        selectionAtom={tempGroupMembersAtom}
        overLimitToast={overLimitToast}
        onConfirm={confirm}
      />
      <GroupAvatarAuditComponent />
      <BusyOverlay visible={isBusy} text={groupId ? t('正在邀请…') : t('正在创建群聊…')} />
    </View>
  );
}
