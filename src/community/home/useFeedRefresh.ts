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
 * The app requests these posts automatically.
 */
function useReportFirstPosts(
  { activeRoleId, communityInfo, firstRefreshError }: UseCommunityResult,
  expectPosts: (trigger: RefreshTrigger) => void,
  tracking: CommunityTracking,
): void {
  const expectFirstPosts = useEffectEvent(() => expectPosts('first'));
  const hasNeverHadPosts = communityInfo?.status === 'UNINITIALIZED';
  useEffect(() => {
    if (hasNeverHadPosts) expectFirstPosts();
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
 * The returned functions show errors to the user and never reject. While posts are already being
 * generated, they send no second request.
 */
export function useFeedRefresh(community: UseCommunityResult, tracking: CommunityTracking) {
  const { activeRoleId, communityInfo, allPosts, refreshCommunity } = community;
  const { refreshPosts, expectPosts } = useRefreshPosts(activeRoleId, allPosts, tracking);
  useReportFirstPosts(community, expectPosts, tracking);

  return {
    /** Requests new posts when the user presses the refresh button. */
    refreshManually: () => refreshPosts('manual', refreshCommunity),
    /**
     * Requests new posts when the user opens the feed from a chat. Does nothing if the user's
     * settings allow no automatic posts.
     */
    async refreshAfterChat(): Promise<void> {
      if (!communityInfo || !canGeneratePostsAutomatically(communityInfo)) return;
      await refreshPosts('auto', refreshCommunity);
    },
  };
}
