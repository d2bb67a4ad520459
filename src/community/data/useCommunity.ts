import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useMemo, useState } from 'react';
import { queryClient } from '@/core/query';
import {
  activeCommunityRoleIdAtom,
  communityJobsAtom,
  setActiveCommunityRoleId,
  useAtomValue,
} from '@/core/state';
import { generateCommunity, type CommunityInfo, type CommunityServerSettings } from '../api';
import { infoQuery, postsQuery } from './communityQueries';
import { getCommunityGenerationMode } from './getCommunityGenerationMode';
import { joinPages } from './joinPages';
import { communityOrdersAtom, isBusy, isOf, placeOrder } from './orders';
import { useCommunityFavorite } from './useCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useFirstGeneration } from './useFirstGeneration';
import { useRunningGeneration } from './useRunningGeneration';

/** Who asks for new posts: the first visit, the user, or the entry from a chat. */
export type RefreshSource = 'first' | 'manual' | 'auto';

interface NewCommunityPost {
  communityId: string;
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/** Before the first posts and while some are made, there is nothing new to read. */
const hasFeed = (info?: CommunityInfo) =>
  !!info && info.status !== 'UNINITIALIZED' && info.status !== 'GENERATING';

/** The feed of the role that the user visits the community with. */
export function useCommunity() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, profile, owner, prefix, isKnown } = useCommunityRole(activeRoleId);
  const { botId } = owner;
  const [firstFailure, setFirstFailure] = useState<{ roleId: string; error: unknown }>();

  const info = useQuery({ ...infoQuery(owner), enabled: isKnown });
  const feed = useInfiniteQuery({
    ...postsQuery(owner),
    enabled: isKnown && hasFeed(info.data),
  });
  const communityInfo = info.data;
  const allPosts = useMemo(() => joinPages(feed.data?.pages), [feed.data]);

  const orders = useAtomValue(communityOrdersAtom);
  const jobs = useAtomValue(communityJobsAtom);
  const isRefreshing =
    orders.filter(({ target }) => target === 'feed').some(isOf(owner)) || jobs.some(isOf(owner));
  useRunningGeneration(owner, communityInfo);

  async function generate(
    settings: CommunityServerSettings,
    source: RefreshSource,
    isSilent = false,
  ): Promise<void> {
    setFirstFailure(undefined);
    const mode = getCommunityGenerationMode(settings);
    const order = { ...owner, target: 'feed' as const };
    try {
      await placeOrder(order, () => generateCommunity(botId, mode), { isSilent });
    } catch (error) {
      if (source === 'first') setFirstFailure({ roleId: owner.roleId, error });
      throw error;
    }
  }

  const { welcomeRoleId, dismissWelcome } = useFirstGeneration(owner, info, (settings, isFree) =>
    generate(settings, 'first', isFree).then(
      () => true,
      () => false,
    ),
  );

  /** Does nothing while a generation runs. */
  async function refreshCommunity(source: RefreshSource = 'manual'): Promise<void> {
    if (!botId) throw new Error('Community role is unavailable');
    const known = queryClient.getQueryData(infoQuery(owner).queryKey);
    if (!known) throw new Error('Community settings are unavailable');
    const { status, settings } = known;
    if (status === 'GENERATING' || isBusy(owner)) return;
    const isAutomatic = settings.autoRefreshBotPosts || settings.autoRefreshNpcPosts;
    if (source === 'auto' && !(isAutomatic && status === 'IDLE')) return;
    await generate(settings, source);
  }

  const hasNoServerRole = !!contact && !botId;
  return {
    contacts,
    activeRoleId,
    activeContact: contact,
    profile,
    communityInfo,
    status: communityInfo?.status,
    isCommunityInfoReady: !!communityInfo && !info.isFetching && !info.isError,
    allPosts,
    space:
      activeRoleId && communityInfo
        ? { roleId: activeRoleId, posts: allPosts, welcomeVisible: welcomeRoleId === activeRoleId }
        : undefined,
    isLoading: isKnown && (info.isLoading || feed.isLoading),
    isError: hasNoServerRole || info.isError || feed.isError,
    error: info.error ?? feed.error,
    isRefreshing,
    isCommunityGenerating: isRefreshing,
    firstRefreshError: firstFailure?.roleId === activeRoleId ? firstFailure?.error : undefined,
    isLoadingMore: feed.isFetchingNextPage,
    hasMorePosts: feed.hasNextPage,
    loadMorePosts: async () => {
      await feed.fetchNextPage();
    },
    activateCommunity: setActiveCommunityRoleId,
    retryCommunity: async () => {
      if (isKnown) await Promise.all([info.refetch(), feed.refetch()]);
    },
    refreshCommunity,
    toggleLike: useCommunityLikeMutation(queryClient, prefix, botId),
    toggleFavorite: useCommunityFavorite(queryClient, prefix, botId),
    dismissWelcome,
    publishPost: (_post: NewCommunityPost): Promise<void> =>
      Promise.reject(new Error('Community publishing is unavailable')),
  };
}
