import { sensorTrack } from '@/core/analytics';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import { getGroupById } from '@/core/state';
import type { PickedRole } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles/openChat';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import type { useGroupAvatarAudit } from '../avatar/useGroupAvatarAudit';
import { GROUP_LIMIT, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';
import { useSingleTask } from '../useSingleTask';
import { canCreateGroup, createGroupWithRoles } from './createGroupWithRoles';
import { inviteMembers } from './inviteMembers';

/** Options for toasts with long texts, which take longer to read. */
const LONG_TOAST_OPTIONS = { duration: 3000 };

interface AddSelectedRolesOptions {
  /** The group to which the selected roles are added. Undefined to create a new group. */
  groupId?: string;
  /** The toast that is shown when the group would have too many members. */
  overLimitToast: string;
  auditGroupAvatar: ReturnType<typeof useGroupAvatarAudit>['auditGroupAvatar'];
}

/**
 * Returns a function that creates a group of the selected roles, or adds them to an existing group.
 * The function shows failures to the user.
 */
export function useAddSelectedRoles({
  groupId,
  overLimitToast,
  auditGroupAvatar,
}: AddSelectedRolesOptions) {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const { isBusy, run } = useSingleTask();
  const startScreenTask = useScreenTaskStarter();

  const showGroupLimit = () =>
    toast(
      t('最多拥有{{count}}个群聊，可删除已有群聊后重新创建~', { count: GROUP_LIMIT }),
      LONG_TOAST_OPTIONS,
    );

  const create = async (selectedMembers: PickedRole[]) => {
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
    const { avatar, failure } = await auditGroupAvatar([
      ...selectedMembers.map((role) => ({ id: role.id, avatar: role.avatar })),
      { id: GROUP_SELF_MEMBER_ID, avatar: profile.avatar },
    ]);
    if (signal.aborted) return;
    const result = await createGroupWithRoles({
      userName: profile.name || t('我'),
      selectedMembers,
      avatar,
      // A refused avatar is not tried again. After any other failure, the app creates the avatar
      // when the group opens.
      avatarAuditRejected: failure === 'refused',
    });
    if (result.ok) {
      if (isStillCurrent()) {
        await openChat(result.group.id, { isGroup: true, replacesScreen: true });
      }
      return;
    }
    switch (result.error) {
      case 'LIMIT':
        showGroupLimit();
        break;
      case 'NAME_AUDIT':
        toast.error(t('群名称需要调整'));
        break;
      case 'API':
        showErrorToast(result.failure, t('创建失败，请稍后重试'));
        break;
      case 'NO_MEMBERS':
      case 'ENDED':
        // Show nothing: without a selection, the button is disabled, and after a sign-out, the
        // screen is closed.
        break;
    }
  };

  const invite = async (id: string, selectedMembers: PickedRole[]) => {
    const { isStillCurrent } = startScreenTask();
    const result = await inviteMembers({ groupId: id, selectedMembers });
    if (result.ok) {
      if (isStillCurrent()) goBackOrToTabs();
      return;
    }
    switch (result.error) {
      case 'LIMIT':
        toast(overLimitToast, LONG_TOAST_OPTIONS);
        break;
      case 'API':
        showErrorToast(result.failure, t('邀请失败，请稍后重试'));
        break;
      case 'NO_MEMBERS':
      case 'ENDED':
        // Show nothing: without a selection, the button is disabled, and after a sign-out, the
        // screen is closed.
        break;
    }
  };

  const confirm = async (
    selection: PickedRole[],
    { currentPageName }: { currentPageName?: string },
  ): Promise<void> => {
    sensorTrack.click('confirm_role_click', {
      content_info: { content: 'confirm' },
      event_info: { current_page_name: currentPageName },
    });
    if (isBusy) return;
    if (groupId) {
      if (getGroupById(groupId)) await run(() => invite(groupId, selection));
      else toast.error(t('邀请失败，请稍后重试'));
      return;
    }
    // Check first whether a group can be created, since `create` begins with the slow creation of
    // an avatar. `createGroupWithRoles` checks again later.
    const check = canCreateGroup(selection);
    if (check.ok) await run(() => create(selection));
    else if (check.error === 'LIMIT') showGroupLimit();
  };

  return { isBusy, confirm };
}
