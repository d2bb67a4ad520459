import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { RefreshSource, useCommunity } from '../data';
import { isWorthTelling, reportNewPosts, reportRefreshFailure } from './refreshReports';
import type { CommunityTracking } from './useCommunityTracking';

type Community = ReturnType<typeof useCommunity>;

/** A generation under way, and the posts that were there before it. */
interface Pending {
  roleId: string;
  source: RefreshSource;
  known: Set<string>;
}

/** Asks for new posts, and reports what came of it. */
export function useFeedRefresh(community: Community, tracking: CommunityTracking) {
  const { t } = useTranslation();
  const { activeRoleId, allPosts, status, isRefreshing, firstRefreshError } = community;
  const pending = useRef<Pending | null>(null);
  const reported = useRef<unknown>(undefined);

  const begin = (roleId: string, source: RefreshSource): Pending =>
    (pending.current = { roleId, source, known: new Set(allPosts.map(({ id }) => id)) });

  useEffect(() => {
    if (!activeRoleId) return;
    if (status === 'UNINITIALIZED' && pending.current?.roleId !== activeRoleId) {
      begin(activeRoleId, 'first');
    }
    const begun = pending.current;
    if (begun?.roleId !== activeRoleId) return;
    if (reportNewPosts(tracking, begun.source, begun.known, allPosts)) pending.current = null;
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Only news calls for it.
  }, [activeRoleId, status, allPosts]);

  useEffect(() => {
    if (!firstRefreshError || reported.current === firstRefreshError) return;
    reported.current = firstRefreshError;
    if (pending.current?.source === 'first') pending.current = null;
    reportRefreshFailure(tracking, 'first', firstRefreshError);
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Each failure is reported once.
  }, [firstRefreshError]);

  return async function refresh(source: RefreshSource = 'manual'): Promise<void> {
    if (!activeRoleId || (source !== 'auto' && isRefreshing)) return;
    const signal = getSessionSignal();
    const begun = begin(activeRoleId, source);
    try {
      await community.refreshCommunity(source);
    } catch (failure) {
      if (pending.current === begun) pending.current = null;
      // A generation that ran already is in sight.
      if (isRefreshing || signal.aborted || !isWorthTelling(failure)) return;
      reportRefreshFailure(tracking, source, failure);
      tellOnce(failure, t('社群更新失败，请稍后再试'));
    }
  };
}
