import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles/openChat';
import { useScreenTaskStarter } from '@/ui/kit';
import { auditGroupAvatar } from '../avatar/useGroupAvatarAudit';
import { GROUP_LIMIT, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';
import { useExclusiveTask } from '../../useExclusiveTask';
import {
  canCreateGroup,
  createGroupWithRoles,
  type GroupCreationFailure,
} from './createGroupWithRoles';

/**
 * Returns a function that creates a group of the selected roles and opens its chat, or shows an
 * error. The screen must contain a `GroupAvatarAuditComponent`, which draws the new group's avatar.
 */
export function useCreateGroup() {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const { isBusy, run } = useExclusiveTask();
  const startScreenTask = useScreenTaskStarter();

  const create = async (selectedMembers: RoleSummary[]): Promise<void> => {
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
    const avatar = await auditGroupAvatar([
      ...selectedMembers.map((role) => ({ id: role.id, avatar: role.avatar })),
      { id: GROUP_SELF_MEMBER_ID, avatar: profile.avatar },
    ]);
    if (signal.aborted) return;
    const result = await createGroupWithRoles({
      userName: profile.name || t('我'),
      selectedMembers,
      avatar: avatar.status === 'created' ? avatar.avatar : undefined,
      // After a failure, the app tries to create the avatar again when the group opens, unless
      // moderation has refused the avatar.
      avatarAuditRejected: avatar.status === 'refused',
    });
    if (!result.ok) {
      showFailure(result);
      return;
    }
    if (isStillCurrent()) {
      await openChat(result.group.id, { isGroup: true, replacesScreen: true });
    }
  };

  const showFailure = ({ error, failure }: GroupCreationFailure): void => {
    switch (error) {
      case 'LIMIT':
        toast(t('最多拥有{{count}}个群聊，可删除已有群聊后重新创建~', { count: GROUP_LIMIT }), {
          duration: 3000,
        });
        break;
      case 'NAME_AUDIT':
        toast.error(t('群名称需要调整'));
        break;
      case 'API':
        showErrorToast(failure, t('创建失败，请稍后重试'));
        break;
      case 'NO_MEMBERS':
      case 'ENDED':
        // Show nothing. `NO_MEMBERS` cannot occur, because the button is disabled without a
        // selection. `ENDED` means that the user has signed out.
        break;
    }
  };

  return {
    isCreating: isBusy,
    async createGroup(selectedMembers: RoleSummary[]): Promise<void> {
      // Check first whether a group can be created. Otherwise, the user would wait for the slow
      // creation of an avatar before an error appears.
      const check = canCreateGroup(selectedMembers);
      if (!check.ok) {
        showFailure(check);
        return;
      }
      await run(() => create(selectedMembers));
    },
  };
}
