import { useInfiniteQuery, useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { activeCommunityRoleIdAtom, setActiveCommunityRoleId, useAtomValue } from '@/core/state';
import type { CommunityInfo } from '../api';
import { communityInfoQuery, communityPostsQuery } from './communityQueries';
import { joinPages } from './joinPages';
import { useToggleCommunityFavorite } from './useToggleCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useFeedGeneration } from './useFeedGeneration';
import { useCommunityWelcome } from './useCommunityWelcome';

interface NewCommunityPost {
  communityId: string;
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/** Always rejects, because users cannot publish posts yet. */
const publishPost = (_post: NewCommunityPost): Promise<void> =>
  Promise.reject(new Error('Community publishing is unavailable'));

/**
 * Whether posts can be loaded. False until the first posts exist, and while new posts are being
 * generated.
 */
const canLoadPosts = (info?: CommunityInfo) =>
  !!info && info.status !== 'UNINITIALIZED' && info.status !== 'GENERATING';

/** The community of the selected role: its posts, its info, and what the user can do there. */
export function useCommunity() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, profile, owner, prefix, hasCommunity } =
    useCommunityRole(activeRoleId);
  const { botId } = owner;
  const info = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const feed = useInfiniteQuery({
    ...communityPostsQuery(owner),
    enabled: hasCommunity && canLoadPosts(info.data),
  });
  const allPosts = useMemo(() => joinPages(feed.data?.pages), [feed.data]);
  const generation = useFeedGeneration(owner, info);
  const welcome = useCommunityWelcome(owner, info);
  const toggleLike = useCommunityLikeMutation(queryClient, prefix, botId);
  const toggleFavorite = useToggleCommunityFavorite(queryClient, prefix, botId);

  const hasNoServerRole = !!contact && !botId;
  return {
    contacts,
    activeRoleId,
    activeContact: contact,
    profile,
    activateCommunity: setActiveCommunityRoleId,

    communityInfo: info.data,
    /** An alias of `communityInfo.status`. */
    status: info.data?.status,
    /**
     * Whether `communityInfo` is up to date: loaded without an error, and not being loaded again.
     */
    isCommunityInfoReady: !!info.data && !info.isFetching && !info.isError,
    isLoading: hasCommunity && (info.isLoading || feed.isLoading),
    isError: hasNoServerRole || info.isError || feed.isError,
    error: info.error ?? feed.error,
    retryCommunity: async () => {
      if (hasCommunity) await Promise.all([info.refetch(), feed.refetch()]);
    },

    allPosts,
    /** The content of the community. Undefined until its info is loaded. */
    space:
      activeRoleId && info.data
        ? { roleId: activeRoleId, posts: allPosts, welcomeVisible: welcome.welcomeVisible }
        : undefined,
    isLoadingMore: feed.isFetchingNextPage,
    hasMorePosts: feed.hasNextPage,
    loadMorePosts: async () => {
      await feed.fetchNextPage();
    },
    toggleLike,
    toggleFavorite,

    // For these properties, see `useFeedGeneration`.
    isRefreshing: generation.isRefreshing,
    /**
     * An alias of `isRefreshing`, because the hooks for a post and for an author also return this
     * name.
     */
    isCommunityGenerating: generation.isRefreshing,
    refreshCommunity: generation.refreshCommunity,
    firstRefreshError: generation.firstRefreshError,

    dismissWelcome: welcome.dismissWelcome,
    publishPost,
  };
}
