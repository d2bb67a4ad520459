import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { useTranslation } from '@/core/i18n/useTranslation';
import { useProfile } from '@/core/profile';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { openChat } from '@/roles/openChat';
import { useScreenTaskStarter } from '@/ui/kit';
import { createGroupAvatar } from '../avatar/createGroupAvatar';
import { GROUP_LIMIT, GROUP_SELF_MEMBER_ID } from '../records/groupConstants';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import {
  canCreateGroup,
  createGroupWithRoles,
  type GroupCreationFailure,
} from './createGroupWithRoles';

/**
 * Returns a function that creates a group of the selected roles and opens its chat, or shows an
 * error. If the screen contains an `OffscreenAvatarRenderer`, the group gets an avatar.
 */
export function useCreateGroup() {
  const { t } = useTranslation();
  const { profile } = useProfile();
  const { isBusy, run } = useExclusiveTask();
  const startScreenTask = useScreenTaskStarter();

  const create = async (selectedMembers: RoleSummary[]): Promise<void> => {
    const signal = getSessionSignal();
    const { isStillCurrent } = startScreenTask();
    const createdAvatar = await createGroupAvatar([
      ...selectedMembers.map((role) => ({ id: role.id, avatar: role.avatar })),
      { id: GROUP_SELF_MEMBER_ID, avatar: profile.avatar },
    ]);
    if (signal.aborted) return;
    const result = await createGroupWithRoles({
      userName: profile.name || t('我'),
      selectedMembers,
      ...createdAvatar,
    });
    if (!result.ok) {
      showFailure(result);
      return;
    }
    if (isStillCurrent()) await openChat(result.group.id, { replacesScreen: true });
  };

  const showFailure = ({ error, cause }: GroupCreationFailure): void => {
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
        showErrorToast(cause, t('创建失败，请稍后重试'));
        break;
      case 'NO_MEMBERS': // The button is disabled without a selection.
      case 'SIGNED_OUT':
        break;
    }
  };

  return {
    isCreating: isBusy,
    async createGroup(selectedMembers: RoleSummary[]): Promise<void> {
      // Check this before `create`, which first creates an avatar. The user would otherwise wait
      // for the error.
      const check = canCreateGroup(selectedMembers);
      if (!check.ok) {
        showFailure(check);
        return;
      }
      await run(() => create(selectedMembers));
    },
  };
}
