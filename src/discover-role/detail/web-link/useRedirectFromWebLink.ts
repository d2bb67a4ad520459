import { router, useIsFocused } from 'expo-router';
import { useEffect } from 'react';
import { checkIsLoggedIn } from '@/core/api';
import { i18n } from '@/core/i18n';
import { toast } from '@/platform/toast';
import { openChatFromRolePage } from '../../add/openChatFromRolePage';
import type { RolePageStatus } from '../RoleLoadingPage';

interface WebLinkRedirect {
  /** Whether a link from outside the app has opened the page. If not, the hook does nothing. */
  isFromWeb: boolean;
  /**
   * Whether the page's chat button is adding the role, or has added it. If true, the hook does
   * nothing, because the button also opens the chat.
   */
  isAddingOrAdded: boolean;
  /** The id of the role in the user's own list. Undefined if the user has not added the role. */
  chatRoleId?: string;
  status: RolePageStatus;
  unavailableToastId: string;
}

/**
 * Redirects users who open a role's page with a link from outside the app: to the chat if they have
 * added the role, or to the main screen if the role is unavailable.
 */
export function useRedirectFromWebLink({
  isFromWeb,
  isAddingOrAdded,
  chatRoleId,
  status,
  unavailableToastId,
}: WebLinkRedirect): void {
  // While another screen covers this page, `router.replace` would replace that screen.
  const canReplacePage = useIsFocused() && isFromWeb && !isAddingOrAdded;
  const isUnavailable = status === 'unavailable';

  useEffect(() => {
    // Do nothing until the user is signed in. The sign-in mounts all screens again, so this effect
    // runs again.
    if (!canReplacePage || !checkIsLoggedIn()) return;
    if (chatRoleId) {
      openChatFromRolePage(chatRoleId);
    } else if (isUnavailable) {
      toast.error(i18n.t('暂无数据，请稍后重试'), { id: unavailableToastId });
      router.replace('/(tabs)');
    }
  }, [canReplacePage, chatRoleId, isUnavailable, unavailableToastId]);
}
