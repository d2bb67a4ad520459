import type { UseQueryResult } from '@tanstack/react-query';
import { queryClient } from '@/core/query';
import type { CommunityInfo, CommunityOwnerIds } from '../api';
import { communityInfoQuery } from './communityQueries';
import {
  getRunningContentGenerations,
  isGeneratingContent,
  useRunningContentGenerations,
} from './runningGenerations';
import { startCommunityPostGeneration } from './startPostOrCommentGeneration';
import { useGenerateFirstCommunityPosts } from './useGenerateFirstCommunityPosts';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

/**
 * Requests new posts, for which the user pays. Does nothing while posts or comments are being
 * generated. Rejects if the generation cannot start.
 */
async function generatePosts(owner: CommunityOwnerIds): Promise<void> {
  if (!owner.botId) throw new Error('Community role is unavailable');
  // Read the info from the cache, because the info of the last render may be outdated: the user may
  // have had to confirm a notice since then.
  const info = queryClient.getQueryData(communityInfoQuery(owner).queryKey);
  if (!info) throw new Error('Community settings are unavailable');
  if (isGeneratingContent(info, getRunningContentGenerations(owner))) return;
  await startCommunityPostGeneration(owner, info.settings);
}

/**
 * Generates the first posts of a community automatically when the user opens it. Returns
 * `generatePosts` for later posts. The user usually pays for the posts.
 */
export function useGeneratePostsForFeed(
  owner: CommunityOwnerIds,
  infoQuery: UseQueryResult<CommunityInfo>,
) {
  useReloadPostsWhenGenerated(owner, infoQuery.data);
  const firstPostsError = useGenerateFirstCommunityPosts(owner, infoQuery);
  const generations = useRunningContentGenerations(owner);
  return {
    isGenerating: isGeneratingContent(infoQuery.data, generations),
    /** Why the first posts could not be generated. */
    firstPostsError,
    generatePosts: () => generatePosts(owner),
  };
}
