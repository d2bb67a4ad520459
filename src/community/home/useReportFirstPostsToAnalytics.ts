import { useEffect, useEffectEvent, useRef } from 'react';
import type { UseCommunityResult } from '../data';
import { reportCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import type { useNewPostsAnalytics } from './useNewPostsAnalytics';

/**
 * When the first posts of a community appear, `newPostsAnalytics` reports them to analytics. If
 * generating them fails, this hook reports the error.
 */
export function useReportFirstPostsToAnalytics(
  { activeRoleId, status, allPosts, firstRefreshError }: UseCommunityResult,
  newPostsAnalytics: ReturnType<typeof useNewPostsAnalytics>,
  tracking: CommunityTracking,
): void {
  const waitForFirstPosts = useEffectEvent(() => newPostsAnalytics.waitForFirstPosts());
  const hasNeverHadPosts = status === 'UNINITIALIZED';
  // `waitForFirstPosts` waits for the first posts, to report them to analytics, but stops waiting
  // after a failed request. So run this effect again whenever the posts change.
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
