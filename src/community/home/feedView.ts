import { useEffect, useEffectEvent } from 'react';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { UseCommunityResult } from '../data';

/** What the feed screen shows below its header. */
export type FeedScreenState = 'loading' | 'missingRole' | 'error' | 'empty' | 'posts';

type FeedState = Pick<
  UseCommunityResult,
  'activeContact' | 'allPosts' | 'space' | 'isLoading' | 'isError' | 'isRefreshing'
>;

/**
 * Returns what the feed's screen shows below its header. `isSwitchingRole` is true while
 * `community` still belongs to the previously selected role.
 */
export function getFeedScreenState(
  community: FeedState,
  isSwitchingRole: boolean,
): FeedScreenState {
  if (isSwitchingRole) return 'loading';
  const { activeContact, allPosts, space, isLoading, isError, isRefreshing } = community;
  if (!activeContact) return 'missingRole';

  const hasPosts = allPosts.length > 0;
  // Show "loading" behind the community's welcome modal, because the first posts are being
  // generated at that time.
  if (space?.welcomeVisible && !hasPosts) return 'loading';
  // The error view replaces posts that are already loaded, because only this view has a button that
  // loads the posts again. While they are being loaded again, `isError` stays true.
  if (isError) return isLoading ? 'loading' : 'error';
  if (hasPosts) return 'posts';
  return isLoading || isRefreshing ? 'loading' : 'empty';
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
