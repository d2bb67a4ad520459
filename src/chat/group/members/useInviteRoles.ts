import { showErrorToast } from '@/core/api';
import { useTranslation } from '@/core/i18n/useTranslation';
import { getGroupById } from '@/core/state';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '@/ui/kit/useExclusiveTask';
import { countFreePlaces, inviteMembers } from './inviteMembers';

/**
 * Returns a function that adds the selected roles to a group, and closes the screen if it is in
 * front. If this fails, the function shows a toast.
 */
export function useInviteRoles(groupId: string) {
  const { t } = useTranslation();
  const { isBusy, run } = useExclusiveTask();
  const startScreenTask = useScreenTaskStarter();

  const invite = async (selectedMembers: RoleSummary[]): Promise<void> => {
    const { isStillCurrent } = startScreenTask();
    const result = await inviteMembers({ groupId, selectedMembers });
    if (result.ok) {
      if (isStillCurrent()) goBackOrToTabs();
      return;
    }
    switch (result.error) {
      case 'LIMIT': {
        // Another device has added members since the user made the selection.
        const count = countFreePlaces(getGroupById(groupId)?.members ?? []);
        toast(t('最多选择{{count}}个角色', { count }), { duration: 3000 });
        break;
      }
      case 'API':
        showErrorToast(result.cause, t('邀请失败，请稍后重试'));
        break;
      case 'SIGNED_OUT':
        break;
    }
  };

  return {
    isInviting: isBusy,
    inviteRoles: (selectedMembers: RoleSummary[]): Promise<void> =>
      run(() => invite(selectedMembers)),
  };
}
