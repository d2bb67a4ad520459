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
  if (isSwitchingRole) return 'loading';
  if (!community.activeContact) return 'missingRole';

  const hasPosts = community.allPosts.length > 0;
  // Also show "loading" behind the community's welcome modal, because the first posts are being
  // generated at that time.
  const isWelcomeOpen = community.space?.welcomeVisible === true;
  if (!hasPosts && (community.isLoading || isWelcomeOpen)) return 'loading';
  // Show the error even if there are loaded posts, because only the error view has a button that
  // loads the posts again. While they are being loaded again, `isError` stays true.
  if (community.isError) return community.isLoading ? 'loading' : 'error';
  if (hasPosts) return 'posts';
  return community.isRefreshing ? 'loading' : 'empty';
}

/**
 * Shows a toast each time that the error view replaces posts that are already loaded. The error
 * view itself does not say that loading has failed.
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
