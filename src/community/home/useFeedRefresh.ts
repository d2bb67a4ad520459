import { getSessionSignal } from '@/core/events';
import type { UseCommunityResult } from '../data';
import { showCommunityRefreshFailure } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import { useReportFirstPostsToAnalytics } from './useReportFirstPostsToAnalytics';
import { useNewPostsAnalytics } from './useNewPostsAnalytics';

/**
 * Returns functions that request new posts for the feed. They never reject: they show a toast if
 * the request fails. Also reports the result of each refresh to analytics.
 */
export function useFeedRefresh(community: UseCommunityResult, tracking: CommunityTracking) {
  const { activeRoleId, allPosts, isRefreshing, refreshCommunity } = community;
  const newPostsAnalytics = useNewPostsAnalytics(activeRoleId, allPosts, tracking);
  useReportFirstPostsToAnalytics(community, newPostsAnalytics, tracking);

  async function requestPosts(trigger: 'manual' | 'auto'): Promise<void> {
    if (!activeRoleId) return;
    const wasAlreadyGenerating = isRefreshing;
    const signal = getSessionSignal();
    const stopWaiting = newPostsAnalytics.waitForNewPosts(trigger);
    try {
      await refreshCommunity(trigger);
    } catch (error) {
      stopWaiting();
      // If posts were already being generated, the screen shows that, so show no error.
      if (!wasAlreadyGenerating && !signal.aborted)
        showCommunityRefreshFailure(tracking, trigger, error);
    }
  }

  return {
    /**
     * Requests new posts when the user presses the refresh button. Does nothing while posts are
     * being generated.
     */
    refreshManually: async (): Promise<void> => {
      if (!isRefreshing) await requestPosts('manual');
    },
    /**
     * Requests new posts when the user comes from a chat. If posts are already being generated,
     * sends no second request, but reports these posts to analytics when they appear.
     */
    refreshAfterChat: (): Promise<void> => requestPosts('auto'),
  };
}
