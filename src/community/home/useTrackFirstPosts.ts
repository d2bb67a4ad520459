import { useEffect, useEffectEvent, useRef } from 'react';
import type { UseCommunityResult } from '../data';
import { reportCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import type { useNewPostsTracker } from './useNewPostsTracker';

/**
 * Reports to analytics whether the first posts of a community could be generated. Does not request
 * the posts, because `useCommunity` already does that when a screen opens.
 */
export function useTrackFirstPosts(
  { activeRoleId, status, allPosts, firstRefreshError }: UseCommunityResult,
  report: ReturnType<typeof useNewPostsTracker>,
  tracking: CommunityTracking,
): void {
  const stopWaiting = useRef<() => void>(undefined);
  const waitForFirstPosts = useEffectEvent(() => {
    if (!report.isWaiting()) stopWaiting.current = report.waitForNewPosts('first');
  });
  const hasNeverHadPosts = status === 'UNINITIALIZED';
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
    stopWaiting.current?.();
    reportCommunityRefreshFailure(tracking, 'first', error);
  });
  useEffect(() => {
    if (firstRefreshError) reportFailure(firstRefreshError);
  }, [firstRefreshError]);
}
