import type { UseQueryResult } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery } from './communityQueries';
import { canGeneratePostsAutomatically } from './generationSettings';
import { startCommunityPostGeneration } from './orders';
import { getRunningContentGenerations, useRunningContentGenerations } from './runningGenerations';
import { useGenerateFirstCommunityPosts } from './useGenerateFirstCommunityPosts';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

/** Generates posts for a community: the first posts automatically, and later ones on request. */
export function useGeneratePostsForFeed(
  owner: CommunityOwnerIds,
  info: UseQueryResult<CommunityInfo>,
) {
  useReloadPostsWhenGenerated(owner, info.data);
  const { firstPostsError, clearFirstPostsError } = useGenerateFirstCommunityPosts(owner, info);

  /**
   * Starts generating new posts. Does nothing while posts or comments are being generated. With the
   * trigger "auto", also does nothing if the user's settings do not allow automatic posts. Rejects
   * if the generation cannot start.
   */
  async function generatePosts(trigger: 'manual' | 'auto' = 'manual'): Promise<void> {
    if (!owner.botId) throw new Error('Community role is unavailable');
    // Read the cache and the store, not the state of the last render.
    // `startCommunityPostGeneration` changes the store immediately, so a quick second press sends
    // no second request.
    const cachedInfo = queryClient.getQueryData(communityInfoQuery(owner).queryKey);
    if (!cachedInfo) throw new Error('Community settings are unavailable');
    const isRunning =
      cachedInfo.status === 'GENERATING' || getRunningContentGenerations(owner).length > 0;
    if (isRunning) return;
    if (trigger === 'auto' && !canGeneratePostsAutomatically(cachedInfo)) return;
    clearFirstPostsError();
    await startCommunityPostGeneration(owner, cachedInfo.settings);
  }

  return {
    /**
     * Whether posts or comments are being generated. Includes comments, because after a restart,
     * the app cannot distinguish them from posts.
     */
    isGenerating: useRunningContentGenerations(owner).length > 0,
    firstPostsError,
    generatePosts,
  };
}
