import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { store, useAtomValue } from '@/core/state';
import { generateCommunity, type CommunityAuthor } from '../api';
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

/** Returns the profile of a role in its community, and the posts that the role has written. */
export function useCommunityAuthor(roleId: string) {
  const { contact, owner, prefix, hasCommunity } = useCommunityRole(roleId);
  const { botId } = owner;

  const info = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const character = useQuery({ ...communityRoleQuery(owner), enabled: hasCommunity });
  const postPages = useInfiniteQuery({ ...rolePostsQuery(owner), enabled: hasCommunity });
  const queries = [info, character, postPages];
  useWatchRunningGeneration(owner, info.data);

  const posts = useMemo(() => joinPages(postPages.data?.pages), [postPages.data]);
  const author = useMemo((): CommunityAuthor | undefined => {
    if (!character.data) return undefined;
    const { nickname, avatar } = character.data;
    return { id: roleId, name: nickname, avatar: avatar ?? undefined, kind: 'role' };
  }, [character.data, roleId]);

  /** Whether an order is for posts by this role. */
  const isAuthorOrder = (order: GenerationOrder) =>
    createOrderMatcher(owner)(order) && order.target === 'author';
  const generations = useAtomValue(runningGenerationsAtom);
  const isRefreshing = generations.some(isAuthorOrder);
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
    /** Whether posts by this role are being generated. */
    isRefreshing,
    /** Whether anything is being generated in the community, including posts by NPCs. */
    isCommunityGenerating:
      generations.some(createOrderMatcher(owner)) || info.data?.status === 'GENERATING',
    isLoadingMore: postPages.isFetchingNextPage,
    hasMorePosts: postPages.hasNextPage,
    loadMorePosts: async () => {
      await postPages.fetchNextPage();
    },
    /**
     * Generates new posts by this role, unless such a generation is already running. Rejects if the
     * generation cannot start.
     */
    refreshCommunity: async () => {
      if (!botId) throw new Error('Community role is unavailable');
      if (store.get(runningGenerationsAtom).some(isAuthorOrder)) return;
      await placeGenerationOrder({ ...owner, target: 'author' }, () =>
        generateCommunity(botId, 'CHARACTER'),
      );
    },
    toggleLike,
    toggleFavorite,
  };
}
