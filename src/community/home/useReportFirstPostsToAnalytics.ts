import { useEffect, useEffectEvent, useRef } from 'react';
import type { UseCommunityResult } from '../data';
import { reportCommunityRefreshFailure } from './refreshFailure';
import type { CommunityAnalyticsProperties } from './useCommunityTracking';
import type { useNewPostsAnalytics } from './useNewPostsAnalytics';

/**
 * Reports to analytics whether the first posts of a community could be generated. `useCommunity`
 * requests these posts when a screen opens, so this hook only observes the result:
 * - While the community has never had posts, `newPostsAnalytics` waits for them and reports them.
 * - If `useCommunity` returns an error instead, this hook reports the failure.
 */
export function useReportFirstPostsToAnalytics(
  { activeRoleId, status, allPosts, firstRefreshError }: UseCommunityResult,
  newPostsAnalytics: ReturnType<typeof useNewPostsAnalytics>,
  tracking: CommunityAnalyticsProperties,
): void {
  const waitForFirstPosts = useEffectEvent(() => newPostsAnalytics.waitForFirstPosts());
  const hasNeverHadPosts = status === 'UNINITIALIZED';
  // Also run this effect when the posts change, because the tracker may have stopped waiting.
  useEffect(() => {
    if (hasNeverHadPosts) waitForFirstPosts();
  }, [activeRoleId, hasNeverHadPosts, allPosts]);

  /**
   * The last reported error. The same error appears again when the user opens another role and
   * returns, but must be reported only once.
   */
  const lastReportedError = useRef<unknown>(undefined);
  const reportFailure = useEffectEvent((error: unknown) => {
    if (error === lastReportedError.current) return;
    lastReportedError.current = error;
    newPostsAnalytics.stopWaitingForFirstPosts();
    reportCommunityRefreshFailure(tracking, 'first', error);
  });
  useEffect(() => {
    if (firstRefreshError) reportFailure(firstRefreshError);
  }, [firstRefreshError]);
}
