import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { RefreshSource, useCommunity } from '../data';
import { reportNewPosts, reportRefreshFailure, shouldShowRefreshError } from './refreshTracking';
import type { CommunityTracking } from './useCommunityTracking';

type CommunityData = ReturnType<typeof useCommunity>;

/** A refresh whose posts have not been loaded yet. */
interface PendingRefresh {
  roleId: string;
  source: RefreshSource;
  /** The ids of the posts that existed before the refresh. */
  oldPostIds: Set<string>;
}

/**
 * Returns a function that requests new posts for the feed. The function never rejects: it shows a
 * toast if the refresh fails. Also reports the result of each refresh to analytics.
 */
export function useFeedRefresh(community: CommunityData, tracking: CommunityTracking) {
  const { t } = useTranslation();
  const { activeRoleId, allPosts, status, isRefreshing, firstRefreshError } = community;
  /** Set when a refresh starts, and cleared when its posts are loaded or the refresh fails. */
  const pendingRefresh = useRef<PendingRefresh | null>(null);
  /**
   * The last reported error of the first generation, stored so that each error is reported only
   * once.
   */
  const reportedError = useRef<unknown>(undefined);

  function startRefresh(roleId: string, source: RefreshSource): PendingRefresh {
    const refresh = { roleId, source, oldPostIds: new Set(allPosts.map(({ id }) => id)) };
    pendingRefresh.current = refresh;
    return refresh;
  }

  useEffect(() => {
    if (!activeRoleId) return;
    // The first posts of a community are requested by `useFirstGeneration`, but this hook reports
    // the result to analytics.
    if (status === 'UNINITIALIZED' && pendingRefresh.current?.roleId !== activeRoleId) {
      startRefresh(activeRoleId, 'first');
    }
    const refresh = pendingRefresh.current;
    if (refresh?.roleId !== activeRoleId) return;
    const hasNewPosts = reportNewPosts(tracking, refresh.source, refresh.oldPostIds, allPosts);
    if (hasNewPosts) pendingRefresh.current = null;
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Run only when the posts or the status change.
  }, [activeRoleId, status, allPosts]);

  useEffect(() => {
    if (!firstRefreshError || reportedError.current === firstRefreshError) return;
    reportedError.current = firstRefreshError;
    if (pendingRefresh.current?.source === 'first') pendingRefresh.current = null;
    reportRefreshFailure(tracking, 'first', firstRefreshError);
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Report each error once.
  }, [firstRefreshError]);

  return async function refresh(source: RefreshSource = 'manual'): Promise<void> {
    if (!activeRoleId || (source !== 'auto' && isRefreshing)) return;
    const signal = getSessionSignal();
    const ownRefresh = startRefresh(activeRoleId, source);
    try {
      await community.refreshCommunity(source);
    } catch (error) {
      if (pendingRefresh.current === ownRefresh) pendingRefresh.current = null;
      // If another generation was already running, show no error, because the screen already shows
      // that generation.
      if (isRefreshing || signal.aborted || !shouldShowRefreshError(error)) return;
      reportRefreshFailure(tracking, source, error);
      showErrorToast(error, t('社群更新失败，请稍后再试'));
    }
  };
}
