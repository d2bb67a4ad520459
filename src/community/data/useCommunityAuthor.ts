import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import type { PostOrCommentGeneration } from '@/model';
import { generateCommunity, type CommunityAuthor, type CommunityOwnerIds } from '../api';
import { communityInfoQuery, rolePostsQuery, roleProfileQuery } from './communityQueries';
import { startPostOrCommentGeneration } from './orders';
import { getRunningContentGenerations, useRunningContentGenerations } from './runningGenerations';
import { useCommunityRole } from './useCommunityRole';
import { usePostPages } from './usePostPages';
import { useLikeAndFavorite } from './useLikeAndFavorite';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

const isForAuthorPosts = ({ target }: PostOrCommentGeneration) => target === 'author';

/**
 * Asks the AI to write new posts in the name of a role, unless the AI is already writing some.
 * Rejects if the request fails.
 */
async function startGeneratingPostsByRole(owner: CommunityOwnerIds): Promise<void> {
  const { botId } = owner;
  if (!botId) throw new Error('Community role is unavailable');
  // Do not check `isRefreshing` instead, because it only changes with the next render. After a
  // quick second press, the user would pay twice.
  if (getRunningContentGenerations(owner).some(isForAuthorPosts)) return;
  await startPostOrCommentGeneration({ ...owner, target: 'author' }, () =>
    generateCommunity(botId, 'CHARACTER'),
  );
}

/** Returns the profile of a role in its community, and the posts that the role has written. */
export function useCommunityAuthor(roleId: string) {
  const { contact, owner, prefix, hasCommunity } = useCommunityRole(roleId);

  const info = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const character = useQuery({ ...roleProfileQuery(owner), enabled: hasCommunity });
  const feed = usePostPages(rolePostsQuery(owner), hasCommunity);
  const queries = [info, character, feed.query];

  useReloadPostsWhenGenerated(owner, info.data);
  const generations = useRunningContentGenerations(owner);

  const author = useMemo((): CommunityAuthor | undefined => {
    if (!character.data) return undefined;
    const { nickname, avatar } = character.data;
    return { id: roleId, name: nickname, avatar: avatar ?? undefined, kind: 'role' };
  }, [character.data, roleId]);
  const { toggleLike, toggleFavorite } = useLikeAndFavorite(prefix, owner.botId);

  return {
    contact,
    author,
    isLoading: queries.some(({ isLoading }) => isLoading),
    /**
     * Whether the last attempt to load anything has failed. `author` and `posts` may still contain
     * older data, so show an error only if they are missing.
     */
    isError: queries.some(({ isError }) => isError),
    retry: () => {
      const failedQueries = queries.filter(({ isError }) => isError);
      failedQueries.forEach((query) => void query.refetch());
    },

    posts: feed.posts,
    isLoadingMore: feed.isLoadingMore,
    hasMorePosts: feed.hasMorePosts,
    loadMorePosts: feed.loadMorePosts,
    toggleLike,
    toggleFavorite,

    // Here, "refresh" means that the AI writes new posts, for which the user pays. It does not mean
    // that the existing posts are loaded again.
    /** Whether posts by this role are being generated. */
    isRefreshing: generations.some(isForAuthorPosts),
    /** Whether anything is being generated in the community, including posts by other roles. */
    isCommunityGenerating: generations.length > 0 || info.data?.status === 'GENERATING',
    /** Generates new posts by this role. Rejects if the generation cannot start. */
    refreshCommunity: () => startGeneratingPostsByRole(owner),
  };
}
