import { useEffect, useEffectEvent, useRef } from 'react';
import type { UseCommunityResult } from '../data';
import { reportCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import type { useNewPostsTracker } from './useNewPostsTracker';

/**
 * Reports to analytics whether the first posts of a community could be generated. `useCommunity`
 * requests these posts when a screen opens, so this hook only observes the result:
 * - While the community has never had posts, `newPostsTracker` waits for them and reports them.
 * - If `useCommunity` returns an error instead, this hook reports the failure.
 */
export function useTrackFirstPosts(
  { activeRoleId, status, allPosts, firstRefreshError }: UseCommunityResult,
  newPostsTracker: ReturnType<typeof useNewPostsTracker>,
  tracking: CommunityTracking,
): void {
  const waitForFirstPosts = useEffectEvent(() => newPostsTracker.waitForFirstPosts());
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
    newPostsTracker.stopWaitingForFirstPosts();
    reportCommunityRefreshFailure(tracking, 'first', error);
  });
  useEffect(() => {
    if (firstRefreshError) reportFailure(firstRefreshError);
  }, [firstRefreshError]);
}
