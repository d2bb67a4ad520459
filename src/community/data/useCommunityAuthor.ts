import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { store, useAtomValue } from '@/core/state';
import { generateCommunity, type CommunityAuthor } from '../api';
import { characterPostsQuery, characterQuery, infoQuery } from './communityQueries';
import { joinPages } from './joinPages';
import { generationsAtom, isOf, placeOrder, type Order } from './orders';
import { useCommunityFavorite } from './useCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useRunningGeneration } from './useRunningGeneration';

/** A role as the author of its own posts. */
export function useCommunityAuthor(roleId: string) {
  const { contact, owner, prefix, isKnown } = useCommunityRole(roleId);
  const { botId } = owner;

  const info = useQuery({ ...infoQuery(owner), enabled: isKnown });
  const character = useQuery({ ...characterQuery(owner), enabled: isKnown });
  const list = useInfiniteQuery({ ...characterPostsQuery(owner), enabled: isKnown });
  const reads = [info, character, list];
  useRunningGeneration(owner, info.data);

  const posts = useMemo(() => joinPages(list.data?.pages), [list.data]);
  const author = useMemo((): CommunityAuthor | undefined => {
    if (!character.data) return undefined;
    const { nickname, avatar } = character.data;
    return { id: roleId, name: nickname, ...(avatar != null && { avatar }), kind: 'role' };
  }, [character.data, roleId]);

  const isOwn = (order: Order) => isOf(owner)(order) && order.target === 'author';
  const generations = useAtomValue(generationsAtom);
  const isRefreshing = generations.some(isOwn);

  return {
    contact,
    author,
    posts,
    isLoading: reads.some(({ isLoading }) => isLoading),
    isError: reads.some(({ isError }) => isError),
    retry: () => reads.filter(({ isError }) => isError).forEach((read) => void read.refetch()),
    isRefreshing,
    /** Something is made in the community, if only for its feed. */
    isCommunityGenerating: generations.some(isOf(owner)) || info.data?.status === 'GENERATING',
    isLoadingMore: list.isFetchingNextPage,
    hasMorePosts: list.hasNextPage,
    loadMorePosts: async () => {
      await list.fetchNextPage();
    },
    refreshCommunity: async () => {
      if (!botId) throw new Error('Community role is unavailable');
      if (store.get(generationsAtom).some(isOwn)) return;
      await placeOrder({ ...owner, target: 'author' }, () => generateCommunity(botId, 'CHARACTER'));
    },
    toggleLike: useCommunityLikeMutation(queryClient, prefix, botId),
    toggleFavorite: useCommunityFavorite(queryClient, prefix, botId),
  };
}
