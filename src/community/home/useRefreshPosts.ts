import { getSessionSignal } from '@/core/events';
import type { CommunityPost } from '../api';
import { showCommunityRefreshFailure, type RefreshTrigger } from './refreshFailure';
import type { CommunityTracking } from './useCommunityTracking';
import { useReportNewPosts } from './useReportNewPosts';

/**
 * Provides a function that asks the AI for new posts. Reports the new posts to analytics when they
 * appear in `posts`.
 */
export function useRefreshPosts(
  roleId: string | null,
  posts: CommunityPost[],
  tracking: CommunityTracking,
) {
  const expectPosts = useReportNewPosts(roleId, posts, tracking);

  return {
    /**
     * Calls `requestPosts`, which must ask the AI to write posts. If this fails, shows and reports
     * the failure. Never rejects.
     */
    async refreshPosts(trigger: RefreshTrigger, requestPosts: () => Promise<void>): Promise<void> {
      const signal = getSessionSignal();
      try {
        await requestPosts();
        expectPosts(trigger);
      } catch (error) {
        if (!signal.aborted) showCommunityRefreshFailure(tracking, trigger, error);
      }
    },
    /**
     * Reports the next new posts to analytics when they appear. Only needed for posts that are
     * requested without `refreshPosts`.
     */
    expectPosts,
  };
}
