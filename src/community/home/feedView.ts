import { useEffect, useEffectEvent } from 'react';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { UseCommunityResult } from '../data';

/** What the screen of the feed shows below its header. */
export type FeedScreenState = 'loading' | 'missingRole' | 'error' | 'empty' | 'posts';

/**
 * Returns what the feed's screen shows below its header. `isSwitchingRole` is true while
 * `community` still belongs to the previously selected role.
 */
export function getFeedScreenState(
  community: UseCommunityResult,
  isSwitchingRole: boolean,
): FeedScreenState {
  const hasPosts = community.allPosts.length > 0;
  const isWelcomeOpen = community.space?.welcomeVisible === true;

  if (isSwitchingRole) return 'loading';
  if (!community.activeContact) return 'missingRole';
  // Also show "loading" behind the community's welcome modal, because the first posts are being
  // generated at that time.
  if (!hasPosts && (community.isLoading || isWelcomeOpen)) return 'loading';
  // Show the error even if there are loaded posts, because only the error view has a button that
  // loads the posts again. `useLoadingErrorToast` then shows the reason in a toast.
  if (community.isError) return 'error';
  if (!community.communityInfo) return 'loading';
  if (hasPosts) return 'posts';
  return community.isRefreshing ? 'loading' : 'empty';
}

/**
 * If loading fails after posts were already shown, the error view replaces the posts, so this hook
 * shows the reason for the failure in a toast. Shows the toast again if the user selects another
 * role with the same problem.
 */
export function useLoadingErrorToast(
  view: FeedScreenState,
  {
    activeRoleId,
    allPosts,
    error,
  }: Pick<UseCommunityResult, 'activeRoleId' | 'allPosts' | 'error'>,
): void {
  const showToast = useEffectEvent(() => showErrorToast(error, i18n.t('加载失败，请手动刷新重试')));
  const hasFailedWithPosts = view === 'error' && allPosts.length > 0;
  useEffect(() => {
    if (hasFailedWithPosts) showToast();
  }, [hasFailedWithPosts, activeRoleId]);
}
