import { getSessionSignal } from '@/core/events';
import type { useCommunityAuthor } from '../data';
import { showCommunityRefreshFailure, useNewPostsAnalytics, type CommunityTracking } from '../home';

/**
 * Returns a function that requests new posts by one role, and reports the result to analytics. If
 * the request fails, the function shows a toast and does not reject.
 */
export function useRefreshAuthorPosts(
  roleId: string,
  { posts, isRefreshing, refreshCommunity }: ReturnType<typeof useCommunityAuthor>,
  tracking: CommunityTracking,
): () => Promise<void> {
  const report = useNewPostsAnalytics(roleId, posts, tracking);
  return async () => {
    if (isRefreshing) return;
    const signal = getSessionSignal();
    const stopWaiting = report.waitForNewPosts('manual');
    try {
      await refreshCommunity();
    } catch (error) {
      stopWaiting();
      if (!signal.aborted) showCommunityRefreshFailure(tracking, 'manual', error);
    }
  };
}
