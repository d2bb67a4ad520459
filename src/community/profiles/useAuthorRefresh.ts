import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import type { useCommunityAuthor } from '../data';
import {
  reportNewPosts,
  reportRefreshFailure,
  shouldShowRefreshError,
  type CommunityTracking,
} from '../home';

/**
 * Returns a function that requests new posts by one role. The function never rejects: it shows a
 * toast if the refresh fails. Also reports the result of each refresh to analytics.
 */
export function useAuthorRefresh(
  { posts, isRefreshing, refreshCommunity }: ReturnType<typeof useCommunityAuthor>,
  tracking: CommunityTracking,
): () => Promise<void> {
  const { t } = useTranslation();
  /**
   * The ids of the posts that existed before the pending refresh. Null if no refresh is pending.
   */
  const oldPostIds = useRef<Set<string> | null>(null);

  useEffect(() => {
    if (!oldPostIds.current) return;
    const hasNewPosts = reportNewPosts(tracking, 'manual', oldPostIds.current, posts);
    if (hasNewPosts) oldPostIds.current = null;
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Run only when the posts change.
  }, [posts]);

  return async () => {
    if (isRefreshing) return;
    const signal = getSessionSignal();
    oldPostIds.current = new Set(posts.map(({ id }) => id));
    try {
      await refreshCommunity();
    } catch (error) {
      oldPostIds.current = null;
      if (signal.aborted || !shouldShowRefreshError(error)) return;
      reportRefreshFailure(tracking, 'manual', error);
      showErrorToast(error, t('社群更新失败，请稍后再试'));
    }
  };
}
