import { useEffect, useEffectEvent, useRef } from 'react';
import type { Community } from '../data';
import { reportCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import type { useNewPostsTracker } from './useNewPostsTracker';

/**
 * Reports to analytics whether the first posts of a community could be generated. No function
 * requests these posts, because `useCommunity` does so when a screen opens. So this hook waits for
 * new posts whenever a community has never had any, until it sees posts or `firstRefreshError`.
 */
export function useTrackFirstPosts(
  { activeRoleId, status, allPosts, firstRefreshError }: Community,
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
   * The last error that was reported. The same error appears again if the user opens another role
   * and then returns.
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
