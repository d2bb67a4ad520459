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
import { communityInfoQuery, communityPostsQuery } from './communityQueries';
import { getCommunityGenerationMode } from './getCommunityGenerationMode';
import { joinPages } from './joinPages';
import {
  communityOrdersAtom,
  createOrderMatcher,
  isGenerationRunning,
  placeGenerationOrder,
} from './orders';
import { useCommunityFavorite } from './useCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useFirstGeneration } from './useFirstGeneration';
import { useRunningGeneration } from './useRunningGeneration';

/**
 * What has triggered a refresh: the first visit, the user, or the opening of the community from a
 * chat.
 */
export type RefreshSource = 'first' | 'manual' | 'auto';

interface NewCommunityPost {
  communityId: string;
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/**
 * Whether posts can be loaded. False until the first posts exist, and while new posts are being
 * generated.
 */
const canLoadPosts = (info?: CommunityInfo) =>
  !!info && info.status !== 'UNINITIALIZED' && info.status !== 'GENERATING';

/** The community of the active role: its posts, its status, and what the user can do there. */
export function useCommunity() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, profile, owner, prefix, hasCommunity } =
    useCommunityRole(activeRoleId);
  const { botId } = owner;
  const [firstError, setFirstError] = useState<{ roleId: string; error: unknown }>();

  const info = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const feed = useInfiniteQuery({
    ...communityPostsQuery(owner),
    enabled: hasCommunity && canLoadPosts(info.data),
  });
  const communityInfo = info.data;
  const allPosts = useMemo(() => joinPages(feed.data?.pages), [feed.data]);

  const orders = useAtomValue(communityOrdersAtom);
  const jobs = useAtomValue(communityJobsAtom);
  // Ignore orders for comments, because they generate no posts. Count all jobs, because after a
  // restart the app cannot distinguish jobs for posts from jobs for comments.
  const feedOrders = orders.filter(({ target }) => target === 'feed');
  const isRefreshing =
    feedOrders.some(createOrderMatcher(owner)) || jobs.some(createOrderMatcher(owner));
  useRunningGeneration(owner, communityInfo);

  /** Rejects if the generation cannot start. `isSilent` hides the message about a low balance. */
  async function generate(
    settings: CommunityServerSettings,
    source: RefreshSource,
    isSilent = false,
  ): Promise<void> {
    setFirstError(undefined);
    const mode = getCommunityGenerationMode(settings);
    const order = { ...owner, target: 'feed' as const };
    try {
      await placeGenerationOrder(order, () => generateCommunity(botId, mode), { isSilent });
    } catch (error) {
      if (source === 'first') setFirstError({ roleId: owner.roleId, error });
      throw error;
    }
  }

  const { welcomeRoleId, dismissWelcome } = useFirstGeneration(owner, info, (settings, isFree) =>
    generate(settings, 'first', isFree),
  );

  /**
   * Generates new posts, unless a generation is already running. Rejects if the generation cannot
   * start.
   */
  async function refreshCommunity(source: RefreshSource = 'manual'): Promise<void> {
    if (!botId) throw new Error('Community role is unavailable');
    const cachedInfo = queryClient.getQueryData(communityInfoQuery(owner).queryKey);
    if (!cachedInfo) throw new Error('Community settings are unavailable');
    const { status, settings } = cachedInfo;
    if (status === 'GENERATING' || isGenerationRunning(owner)) return;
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
    /**
     * Whether `communityInfo` is up to date: loaded without an error, and not being loaded again.
     */
    isCommunityInfoReady: !!communityInfo && !info.isFetching && !info.isError,
    allPosts,
    /** The content of the community. Undefined until its info is loaded. */
    space:
      activeRoleId && communityInfo
        ? { roleId: activeRoleId, posts: allPosts, welcomeVisible: welcomeRoleId === activeRoleId }
        : undefined,
    isLoading: hasCommunity && (info.isLoading || feed.isLoading),
    isError: hasNoServerRole || info.isError || feed.isError,
    error: info.error ?? feed.error,
    isRefreshing,
    isCommunityGenerating: isRefreshing,
    /** The reason why the first posts could not be generated. */
    firstRefreshError: firstError?.roleId === activeRoleId ? firstError?.error : undefined,
    isLoadingMore: feed.isFetchingNextPage,
    hasMorePosts: feed.hasNextPage,
    loadMorePosts: async () => {
      await feed.fetchNextPage();
    },
    activateCommunity: setActiveCommunityRoleId,
    retryCommunity: async () => {
      if (hasCommunity) await Promise.all([info.refetch(), feed.refetch()]);
    },
    refreshCommunity,
    toggleLike: useCommunityLikeMutation(queryClient, prefix, botId),
    toggleFavorite: useCommunityFavorite(queryClient, prefix, botId),
    dismissWelcome,
    /** Always rejects, because users cannot publish posts yet. */
    publishPost: (_post: NewCommunityPost): Promise<void> =>
      Promise.reject(new Error('Community publishing is unavailable')),
  };
}
