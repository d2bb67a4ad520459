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
  const cancelReport = useRef<() => void>(undefined);
  const startReport = useEffectEvent(() => {
    if (!report.isPending()) cancelReport.current = report.start('first');
  });
  // The first posts of a community are generated automatically, so start the report when there are
  // no posts yet.
  const status = communityInfo?.status;
  useEffect(() => {
    if (status === 'UNINITIALIZED') startReport();
  }, [activeRoleId, status, allPosts]);

  /** Stored to report each error once, even if the user opens another role and then returns. */
  const reportedError = useRef<unknown>(undefined);
  const reportFailure = useEffectEvent((error: unknown) => {
    if (reportedError.current === error) return;
    reportedError.current = error;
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
  const { activeRoleId, allPosts, isRefreshing } = community;
  const report = useRefreshReport(activeRoleId, allPosts, tracking);
  useFirstRefreshReport(community, report, tracking);

  return async function refresh(source: RefreshTrigger = 'manual'): Promise<void> {
    // If posts are already being generated, a manual refresh does nothing. An automatic refresh
    // requests no further posts, but reports the ones being generated as its result.
    if (!activeRoleId || (source !== 'auto' && isRefreshing)) return;
    const signal = getSessionSignal();
    const cancelReport = report.start(source);
    try {
      await community.refreshCommunity(source);
    } catch (error) {
      cancelReport();
      // An automatic refresh may fail because posts are already being generated. The screen shows
      // this, so show no error.
      if (!isRefreshing && !signal.aborted) showRefreshFailure(tracking, source, error);
    }
  };
}
