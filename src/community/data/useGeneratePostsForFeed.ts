import type { UseQueryResult } from '@tanstack/react-query';
import { useState } from 'react';
import { queryClient } from '@/core/query';
import { useAtomValue } from '@/core/state';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery } from './communityQueries';
import { canGeneratePostsAutomatically } from './generationSettings';
import { startCommunityPostGeneration } from './orders';
import {
  isJobOfCommunity,
  isPostOrCommentGenerationRunning,
  runningFeedGenerationsAtom,
} from './runningGenerations';
import {
  useGenerateFirstCommunityPosts,
  type FirstPostsFailure,
} from './useGenerateFirstCommunityPosts';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

/** Generates posts for a community: the first posts automatically, and later ones on request. */
export function useGeneratePostsForFeed(
  owner: CommunityOwnerIds,
  info: UseQueryResult<CommunityInfo>,
) {
  const isGenerating = useAtomValue(runningFeedGenerationsAtom).some(isJobOfCommunity(owner));
  useReloadPostsWhenGenerated(owner, info.data);
  const [firstPostsFailure, setFirstPostsFailure] = useState<FirstPostsFailure>();
  useGenerateFirstCommunityPosts(owner, info, setFirstPostsFailure);

  /**
   * Starts to generate new posts, unless posts or comments are already being generated. With the
   * trigger "auto", does nothing if the user's settings allow no automatic posts. Rejects if the
   * generation cannot start.
   */
  async function generatePosts(trigger: 'manual' | 'auto' = 'manual'): Promise<void> {
    if (!owner.botId) throw new Error('Community role is unavailable');
    // Read the cache and the store, not the state of the last render. Otherwise, a quick second
    // press would send a second request.
    const cachedInfo = queryClient.getQueryData(communityInfoQuery(owner).queryKey);
    if (!cachedInfo) throw new Error('Community settings are unavailable');
    if (cachedInfo.status === 'GENERATING' || isPostOrCommentGenerationRunning(owner)) return;
    if (trigger === 'auto' && !canGeneratePostsAutomatically(cachedInfo)) return;
    setFirstPostsFailure(undefined);
    await startCommunityPostGeneration(owner, cachedInfo.settings);
  }

  const isFailureShown = firstPostsFailure?.roleId === owner.roleId;
  return {
    isGenerating,
    /** Why the first posts could not be generated. Cleared when the next attempt begins. */
    firstPostsError: isFailureShown ? firstPostsFailure.error : undefined,
    generatePosts,
  };
}
