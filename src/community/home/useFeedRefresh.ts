import { useEffect, useEffectEvent } from 'react';
import { canGeneratePostsAutomatically, type UseCommunityResult } from '../data';
import { reportCommunityRefreshFailure, type RefreshTrigger } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import { useRefreshPosts } from './useRefreshPosts';

/**
 * The errors that were reported. The same error appears again when the user opens another role and
 * returns.
 */
const reportedErrors = new WeakSet<object>();

/**
 * Reports the first posts of a community to analytics, or the error if the request for them fails.
 * `useCommunity` requests these posts automatically.
 */
function useReportFirstPosts(
  { activeRoleId, communityInfo, firstRefreshError }: UseCommunityResult,
  reportNextPosts: (trigger: RefreshTrigger) => void,
  tracking: CommunityTracking,
): void {
  const reportFirstPosts = useEffectEvent(() => reportNextPosts('first'));
  const hasNeverHadPosts = communityInfo?.status === 'UNINITIALIZED';
  useEffect(() => {
    if (hasNeverHadPosts) reportFirstPosts();
  }, [activeRoleId, hasNeverHadPosts]);

  const reportFailure = useEffectEvent((error: object) => {
    if (reportedErrors.has(error)) return;
    reportedErrors.add(error);
    reportCommunityRefreshFailure(tracking, 'first', error);
  });
  useEffect(() => {
    // Not always an `Error`: the API client can reject with an object from the response.
    if (firstRefreshError instanceof Object) reportFailure(firstRefreshError);
  }, [firstRefreshError]);
}

/**
 * Returns functions that let the AI write new posts, for which the user pays. The functions show
 * errors to the user and never reject. If posts are already being generated, the functions send no
 * second request. The hook reports all new posts and failures to analytics.
 */
export function useFeedRefresh(community: UseCommunityResult, tracking: CommunityTracking) {
  const { activeRoleId, communityInfo, allPosts, refreshCommunity } = community;
  const { refreshPosts, reportNextPosts } = useRefreshPosts({
    roleId: activeRoleId,
    posts: allPosts,
    refreshCommunity,
    tracking,
  });
  useReportFirstPosts(community, reportNextPosts, tracking);

  return {
    /** Call this when the user presses the refresh button. */
    refreshManually: () => refreshPosts('manual'),
    /**
     * Call this when the user comes from the role's chat. Does nothing if the user's settings do
     * not allow automatic posts.
     */
    async refreshAfterChat(): Promise<void> {
      if (!communityInfo || !canGeneratePostsAutomatically(communityInfo)) return;
      await refreshPosts('auto');
    },
  };
}
