import { useEffect, useEffectEvent, useRef } from 'react';
import { getSessionSignal } from '@/core/events';
import type { RefreshTrigger, useCommunity } from '../data';
import { reportRefreshFailure, showRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import { useRefreshReport } from './useRefreshReport';

type Community = ReturnType<typeof useCommunity>;
type RefreshReport = ReturnType<typeof useRefreshReport>;

/**
 * Reports to analytics whether the first posts of a community could be generated. `useCommunity`
 * generates them automatically, so this hook has to watch the community's state.
 */
function useFirstRefreshReport(
  { activeRoleId, communityInfo, allPosts, firstRefreshError }: Community,
  report: RefreshReport,
  tracking: CommunityTracking,
): void {
  /** Cancels the report that waits for the first posts. */
  const cancelReport = useRef<() => void>(undefined);
  const waitForFirstPosts = useEffectEvent(() => {
    if (!report.isPending()) cancelReport.current = report.start('first');
  });
  const hasNeverHadPosts = communityInfo?.status === 'UNINITIALIZED';
  useEffect(() => {
    if (hasNeverHadPosts) waitForFirstPosts();
  }, [activeRoleId, hasNeverHadPosts, allPosts]);

  /**
   * The last error that was reported. Prevents a second report if the user opens another role and
   * then returns.
   */
  const lastReportedError = useRef<unknown>(undefined);
  const reportFailure = useEffectEvent((error: unknown) => {
    if (lastReportedError.current === error) return;
    lastReportedError.current = error;
    cancelReport.current?.();
    reportRefreshFailure(tracking, 'first', error);
  });
  useEffect(() => {
    if (firstRefreshError) reportFailure(firstRefreshError);
  }, [firstRefreshError]);
}

/**
 * Returns a function that requests new posts for the feed. The function never rejects: it shows a
 * toast if the refresh fails. Also reports the result of each refresh to analytics.
 */
export function useFeedRefresh(community: Community, tracking: CommunityTracking) {
  const { activeRoleId, allPosts } = community;
  const report = useRefreshReport(activeRoleId, allPosts, tracking);
  useFirstRefreshReport(community, report, tracking);

  return async function refresh(source: RefreshTrigger = 'manual'): Promise<void> {
    if (!activeRoleId) return;
    const wasRefreshing = community.isRefreshing;
    // If posts are already being generated, ignore a manual refresh. An automatic refresh sends no
    // request in that case, but waits for these posts and reports them as its own result.
    if (wasRefreshing && source !== 'auto') return;
    const signal = getSessionSignal();
    const cancelReport = report.start(source);
    try {
      await community.refreshCommunity(source);
    } catch (error) {
      cancelReport();
      // If posts were already being generated, the screen shows that, so show no error.
      if (!wasRefreshing && !signal.aborted) showRefreshFailure(tracking, source, error);
    }
  };
}
