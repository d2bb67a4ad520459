import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { tellOnce } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { useCommunityAuthor } from '../data';
import {
  isWorthTelling,
  reportNewPosts,
  reportRefreshFailure,
  type CommunityTracking,
} from '../home';

/** Asks for new posts by one role, and reports what came of it. */
export function useAuthorRefresh(
  { posts, isRefreshing, refreshCommunity }: ReturnType<typeof useCommunityAuthor>,
  tracking: CommunityTracking,
): () => Promise<void> {
  const { t } = useTranslation();
  /** The posts that were there before a refresh that has brought none yet. */
  const known = useRef<Set<string> | null>(null);

  useEffect(() => {
    if (known.current && reportNewPosts(tracking, 'manual', known.current, posts)) {
      known.current = null;
    }
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Only new posts call for it.
  }, [posts]);

  return async () => {
    if (isRefreshing) return;
    const signal = getSessionSignal();
    known.current = new Set(posts.map(({ id }) => id));
    try {
      await refreshCommunity();
    } catch (failure) {
      known.current = null;
      if (signal.aborted || !isWorthTelling(failure)) return;
      reportRefreshFailure(tracking, 'manual', failure);
      tellOnce(failure, t('社群更新失败，请稍后再试'));
    }
  };
}
