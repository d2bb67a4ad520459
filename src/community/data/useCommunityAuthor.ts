import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { generateCommunity, type CommunityAuthor, type CommunityOwnerIds } from '../api';
import { communityInfoQuery, rolePostsQuery, roleProfileQuery } from './communityQueries';
import { isGeneratingContent, useRunningContentGenerations } from './runningGenerations';
import { startPostOrCommentGeneration } from './startPostOrCommentGeneration';
import { useCommunityRole } from './useCommunityRole';
import { usePostPages } from './usePostPages';
import { useLikeAndFavorite } from './useLikeAndFavorite';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

/**
 * Asks the AI to write new posts in the name of a role, for which the user pays. Does nothing while
 * the AI is already writing such posts. Rejects if the generation cannot start.
 */
async function generatePostsByRole(owner: CommunityOwnerIds): Promise<void> {
  const { botId } = owner;
  if (!botId) throw new Error('Community role is unavailable');
  await startPostOrCommentGeneration({ ...owner, target: 'author' }, () =>
    generateCommunity(botId, 'CHARACTER'),
  );
}

/** Returns the profile of a role in its community, and the posts that the role has written. */
export function useCommunityAuthor(roleId: string) {
  const { contact, owner, hasCommunity } = useCommunityRole(roleId);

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
  const { toggleLike, toggleFavorite } = useLikeAndFavorite(owner);

  return {
    contact,
    author,
    isLoading: queries.some(({ isLoading }) => isLoading),
    /**
     * Whether any of the data could not be loaded. `author` and `posts` may still contain older
     * data, so show an error only if they are missing.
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

    /**
     * Asks the AI to write new posts, for which the user pays. To load the existing posts again,
     * use `retry`.
     */
    refreshCommunity: () => generatePostsByRole(owner),
    /** Whether the AI is writing posts by this role. */
    isRefreshing: generations.some(({ target }) => target === 'author'),
    /** Whether anything is being generated in the community, including posts by other roles. */
    isCommunityGenerating: isGeneratingContent(info.data, generations),
  };
}
