import type { UseQueryResult } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { getCurrentInfo } from './communityQueries';
import { areFirstPostsFree, hasNoPostsYet } from './generationSettings';

/**
 * Returns whether to show a welcome in a community. The welcome appears if there are no posts yet
 * and the first posts are free. It stays until the user dismisses it.
 */
export function useCommunityWelcomeVisibility(
  { roleId, botId }: CommunityOwnerIds,
  infoQuery: UseQueryResult<CommunityInfo>,
) {
  const [welcomeRoleId, setWelcomeRoleId] = useState<string | null>(null);
  const dismissedRoleIds = useRef(new Set<string>());

  const info = getCurrentInfo(infoQuery);
  const hasFreeFirstPosts = !!info && hasNoPostsYet(info) && areFirstPostsFree(info);
  useEffect(() => {
    const isDismissed = dismissedRoleIds.current.has(roleId);
    if (hasFreeFirstPosts && roleId && botId && !isDismissed) setWelcomeRoleId(roleId);
  }, [hasFreeFirstPosts, roleId, botId]);

  function dismissWelcome(dismissedRoleId: string): void {
    dismissedRoleIds.current.add(dismissedRoleId);
    setWelcomeRoleId((shownRoleId) => (shownRoleId === dismissedRoleId ? null : shownRoleId));
  }
  return { welcomeVisible: welcomeRoleId === roleId, dismissWelcome };
}
