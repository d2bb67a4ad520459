import { showErrorToast } from '@/core/api';
import { useTranslation } from '@/core/i18n/useTranslation';
import type { RoleSummary } from '@/model';
import { toast } from '@/platform/toast';
import { goBackOrToTabs, useScreenTaskStarter } from '@/ui/kit';
import { useExclusiveTask } from '../../useExclusiveTask';
import { inviteMembers } from './inviteMembers';

/**
 * Returns a function that adds the selected roles to a group, and closes the screen. If this fails,
 * the function shows a toast, even if another screen covers this one. `overLimitToast` is the text
 * for a group with too many members.
 */
export function useInviteRoles(overLimitToast: string) {
  const { t } = useTranslation();
  const { isBusy, run } = useExclusiveTask();
  const startScreenTask = useScreenTaskStarter();

  const invite = async (groupId: string, selectedMembers: RoleSummary[]): Promise<void> => {
    const { isStillCurrent } = startScreenTask();
    const result = await inviteMembers({ groupId, selectedMembers });
    if (result.ok) {
      if (isStillCurrent()) goBackOrToTabs();
      return;
    }
    switch (result.error) {
      case 'LIMIT':
        toast(overLimitToast, { duration: 3000 });
        break;
      case 'API':
        showErrorToast(result.failure, t('邀请失败，请稍后重试'));
        break;
      case 'ENDED':
        // The user has signed out, so show nothing.
        break;
    }
  };

  return {
    isInviting: isBusy,
    inviteRoles: (groupId: string, selectedMembers: RoleSummary[]): Promise<void> =>
      run(() => invite(groupId, selectedMembers)),
  };
}
