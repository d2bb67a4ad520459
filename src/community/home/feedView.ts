import { useEffect, useEffectEvent } from 'react';
import { showErrorToast } from '@/core/api';
import { i18n } from '@/core/i18n';
import type { UseCommunityResult } from '../data';

/** The content of the feed's screen below the header. */
export type FeedView = 'loading' | 'missingRole' | 'error' | 'empty' | 'posts';

/** `isSwitchingRole` is true while `community` still belongs to the previously selected role. */
export function getFeedView(community: UseCommunityResult, isSwitchingRole: boolean): FeedView {
  const { activeContact, allPosts, space, isLoading, isError, isRefreshing } = community;
  if (isSwitchingRole) return 'loading';
  if (!activeContact) return 'missingRole';
  if (isLoading) return 'loading';
  const hasPosts = allPosts.length > 0;
  // While the welcome modal is open, the first posts are being generated, so show a loading view.
  if (space?.welcomeVisible && !hasPosts) return 'loading';
  // Show the error instead of posts that are already loaded, because only the error view has a
  // button that loads the posts again.
  if (isError) return 'error';
  if (hasPosts) return 'posts';
  return isRefreshing ? 'loading' : 'empty';
}

/**
 * Shows a toast each time that the error view replaces posts that are already loaded. The error
 * view itself does not say that loading has failed.
 */
export function useLoadingErrorToast(view: FeedView, community: UseCommunityResult): void {
  const { activeRoleId, allPosts, error } = community;
  const showToast = useEffectEvent(() => showErrorToast(error, i18n.t('加载失败，请手动刷新重试')));
  const hasFailedWithPosts = view === 'error' && allPosts.length > 0;
  useEffect(() => {
    if (hasFailedWithPosts) showToast();
  }, [hasFailedWithPosts, activeRoleId]);
}
