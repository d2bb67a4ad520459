import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { store, useAtomValue } from '@/core/state';
import {
  generateCommunity,
  type CommunityAuthor,
  type CommunityInfo,
  type CommunityOwner,
} from '../api';
import { communityInfoQuery, communityRoleQuery, rolePostsQuery } from './communityQueries';
import { joinPages } from './joinPages';
import {
  createOrderMatcher,
  placeGenerationOrder,
  runningGenerationsAtom,
  type GenerationOrder,
} from './orders';
import { useToggleCommunityFavorite } from './useToggleCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useWatchRunningGeneration } from './useWatchRunningGeneration';

/** Lets the user request new posts by one role, and reports whether posts are being generated. */
function useAuthorPostsGeneration(owner: CommunityOwner, info: CommunityInfo | undefined) {
  useWatchRunningGeneration(owner, info);
  const generations = useAtomValue(runningGenerationsAtom);
  const isInCommunity = createOrderMatcher(owner);
  const isAuthorOrder = (order: GenerationOrder) =>
    isInCommunity(order) && order.target === 'author';

  return {
    /** Whether posts by this role are being generated. */
    isRefreshing: generations.some(isAuthorOrder),
    /** Whether anything is being generated in the community, including posts by NPCs. */
    isCommunityGenerating: generations.some(isInCommunity) || info?.status === 'GENERATING',
    /**
     * Generates new posts by this role, unless such a generation is already running. Rejects if the
     * generation cannot start.
     */
    async generateAuthorPosts(): Promise<void> {
      const { botId } = owner;
      if (!botId) throw new Error('Community role is unavailable');
      // Read the store, because a second press may come before the next render.
      if (store.get(runningGenerationsAtom).some(isAuthorOrder)) return;
      await placeGenerationOrder({ ...owner, target: 'author' }, () =>
        generateCommunity(botId, 'CHARACTER'),
      );
    },
  };
}

/** Returns the profile of a role in its community, and the posts that the role has written. */
export function useCommunityAuthor(roleId: string) {
  const { contact, owner, prefix, hasCommunity } = useCommunityRole(roleId);
  const { botId } = owner;

  const info = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const character = useQuery({ ...communityRoleQuery(owner), enabled: hasCommunity });
  const postPages = useInfiniteQuery({ ...rolePostsQuery(owner), enabled: hasCommunity });
  const queries = [info, character, postPages];
  const generation = useAuthorPostsGeneration(owner, info.data);

  const posts = useMemo(() => joinPages(postPages.data?.pages), [postPages.data]);
  const author = useMemo((): CommunityAuthor | undefined => {
    if (!character.data) return undefined;
    const { nickname, avatar } = character.data;
    return { id: roleId, name: nickname, avatar: avatar ?? undefined, kind: 'role' };
  }, [character.data, roleId]);

  const toggleLike = useCommunityLikeMutation(queryClient, prefix, botId);
  const toggleFavorite = useToggleCommunityFavorite(queryClient, prefix, botId);

  return {
    contact,
    author,
    posts,
    isLoading: queries.some(({ isLoading }) => isLoading),
    isError: queries.some(({ isError }) => isError),
    retry: () => {
      const failedQueries = queries.filter(({ isError }) => isError);
      failedQueries.forEach((query) => void query.refetch());
    },
    isRefreshing: generation.isRefreshing,
    isCommunityGenerating: generation.isCommunityGenerating,
    refreshCommunity: generation.generateAuthorPosts,
    isLoadingMore: postPages.isFetchingNextPage,
    hasMorePosts: postPages.hasNextPage,
    loadMorePosts: async () => {
      await postPages.fetchNextPage();
    },
    toggleLike,
    toggleFavorite,
  };
}
