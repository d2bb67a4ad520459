import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { atomStore, useAtomValue } from '@/core/state';
import { generateCommunity, type CommunityAuthor, type CommunityOwnerIds } from '../api';
import { communityInfoQuery, rolePostsQuery, roleProfileQuery } from './communityQueries';
import { startPostOrCommentGeneration } from './orders';
import {
  isJobOfCommunity,
  runningPostOrCommentGenerationsAtom,
  type PostOrCommentGeneration,
} from './runningGenerations';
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
  // Read the store, not the state of the last render. Otherwise, a quick second press would send a
  // second request.
  const generations = atomStore
    .get(runningPostOrCommentGenerationsAtom)
    .filter(isJobOfCommunity(owner));
  if (generations.some(isForAuthorPosts)) return;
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
  const generations = useAtomValue(runningPostOrCommentGenerationsAtom).filter(
    isJobOfCommunity(owner),
  );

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

    /** Whether posts by this role are being generated. */
    isRefreshing: generations.some(isForAuthorPosts),
    /** Whether anything is being generated in the community, including posts by other roles. */
    isCommunityGenerating: generations.length > 0 || info.data?.status === 'GENERATING',
    /** Generates new posts by this role. Rejects if the generation cannot start. */
    refreshCommunity: () => startGeneratingPostsByRole(owner),
  };
}
