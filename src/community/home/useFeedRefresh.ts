import { useEffect, useEffectEvent, useRef } from 'react';
import { canGeneratePostsAutomatically, type UseCommunityResult } from '../data';
import { reportCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import { useRefreshPosts } from './useRefreshPosts';

/** Reports to analytics why the first posts of a community could not be generated. */
function useReportPostGenerationFailure(error: unknown, tracking: CommunityTracking): void {
  // The same error appears again when the user opens another role and returns, but must be reported
  // only once.
  const lastReportedError = useRef<unknown>(undefined);
  const reportOnce = useEffectEvent(() => {
    if (error === lastReportedError.current) return;
    lastReportedError.current = error;
    reportCommunityRefreshFailure(tracking, 'first', error);
  });
  useEffect(() => {
    if (error) reportOnce();
  }, [error]);
}

/**
 * Returns functions that request new posts for the feed. They never reject: they show a toast if
 * the request fails. While posts are already being generated, they send no second request. Also
 * reports all new posts and all failures to analytics.
 */
export function useFeedRefresh(community: UseCommunityResult, tracking: CommunityTracking) {
  const { activeRoleId, communityInfo, allPosts, refreshCommunity } = community;
  const { refreshPosts, expectFirstPosts } = useRefreshPosts(activeRoleId, allPosts, tracking);

  const handleEmptyCommunity = useEffectEvent(expectFirstPosts);
  const hasNeverHadPosts = communityInfo?.status === 'UNINITIALIZED';
  useEffect(() => {
    if (hasNeverHadPosts) handleEmptyCommunity();
  }, [activeRoleId, hasNeverHadPosts]);
  useReportPostGenerationFailure(community.firstRefreshError, tracking);

  return {
    /** Requests new posts when the user presses the refresh button. */
    refreshManually: () => refreshPosts('manual', () => refreshCommunity('manual')),
    /**
     * Requests new posts when the user opens the feed from a chat. Does nothing if the user's
     * settings allow no automatic posts.
     */
    async refreshAfterChat(): Promise<void> {
      if (!communityInfo || !canGeneratePostsAutomatically(communityInfo)) return;
      await refreshPosts('auto', () => refreshCommunity('auto'));
    },
  };
}
