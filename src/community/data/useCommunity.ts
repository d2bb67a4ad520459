import { useQuery, type UseQueryResult } from '@tanstack/react-query';
import { activeCommunityRoleIdAtom, setActiveCommunityRoleId, useAtomValue } from '@/core/state';
import type { CommunityInfo } from '../api';
import { communityInfoQuery, communityPostsQuery } from './communityQueries';
import { useCommunityRole } from './useCommunityRole';
import { useCommunityWelcomeVisibility } from './useCommunityWelcomeVisibility';
import { useGeneratePostsForFeed } from './useGeneratePostsForFeed';
import { usePostPages } from './usePostPages';
import { useLikeAndFavorite } from './useLikeAndFavorite';

interface NewCommunityPost {
  communityId: string;
  content: string;
  imageUri: string | null;
  autoGenerateComments: boolean;
}

/** Always rejects, because the server does not accept posts by users yet. */
const publishPost = (_post: NewCommunityPost): Promise<void> =>
  Promise.reject(new Error('Community publishing is unavailable'));

/**
 * Whether posts can be loaded. False until the first posts exist, and while new posts are being
 * generated.
 */
const canLoadPosts = (info?: CommunityInfo) =>
  !!info && info.status !== 'UNINITIALIZED' && info.status !== 'GENERATING';

const isLoadingOrRetrying = (
  query: Pick<UseQueryResult, 'isLoading' | 'isError' | 'isFetching'>,
): boolean => query.isLoading || (query.isError && query.isFetching);

export type UseCommunityResult = ReturnType<typeof useCommunity>;

/**
 * The community of the selected role: its posts, its info, and what the user can do there. All
 * community screens share this hook, so each screen uses only a part of the result.
 */
export function useCommunity() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const role = useCommunityRole(activeRoleId);
  const { owner, hasCommunity } = role;
  const info = useQuery({ ...communityInfoQuery(owner), enabled: hasCommunity });
  const feed = usePostPages(communityPostsQuery(owner), hasCommunity && canLoadPosts(info.data));
  const generation = useGeneratePostsForFeed(owner, info);
  const { welcomeVisible, dismissWelcome } = useCommunityWelcomeVisibility(owner, info);
  const { toggleLike, toggleFavorite } = useLikeAndFavorite(role.prefix, owner.botId);

  const hasNoServerRole = !!role.contact && !owner.botId;
  return {
    contacts: role.contacts,
    activeRoleId,
    activeContact: role.contact,
    profile: role.profile,
    /**
     * Selects a role. While the feed is visible, change the `contactId` of its route instead. If
     * the selected role differs from the role in the route, the feed shows only a loading
     * indicator.
     */
    activateCommunity: setActiveCommunityRoleId,

    communityInfo: info.data,
    /**
     * Whether `communityInfo` is up to date: loaded without an error, and not being loaded again.
     */
    isCommunityInfoReady: !!info.data && !info.isFetching && !info.isError,

    // The combined state of the requests for the info and for the posts.
    isLoading: hasCommunity && (isLoadingOrRetrying(info) || isLoadingOrRetrying(feed.query)),
    /**
     * Also true if the role is not on the server yet. `error` is null in this case, and the
     * community loads by itself as soon as the role has been uploaded.
     */
    isError: hasNoServerRole || info.isError || feed.query.isError,
    error: info.error ?? feed.query.error,
    /**
     * Loads the info and the posts again. Loads the posts even if `canLoadPosts` is false, because
     * the old info may be outdated. Never rejects.
     */
    retryCommunity: async () => {
      if (hasCommunity) await Promise.all([info.refetch(), feed.query.refetch()]);
    },

    allPosts: feed.posts,
    isLoadingMore: feed.isLoadingMore,
    hasMorePosts: feed.hasMorePosts,
    loadMorePosts: feed.loadMorePosts,
    toggleLike,
    toggleFavorite,
    publishPost,

    // Here, "refresh" means that the AI writes new posts, for which the user pays. To load the
    // existing posts again, use `retryCommunity`.
    isRefreshing: generation.isGenerating,
    firstRefreshError: generation.firstPostsError,
    refreshCommunity: generation.generatePosts,

    /**
     * The community of the selected role: its posts, and whether to show the welcome message
     * (`welcomeVisible`). Undefined until the community's info is loaded.
     */
    space:
      activeRoleId && info.data
        ? { roleId: activeRoleId, posts: feed.posts, welcomeVisible }
        : undefined,
    dismissWelcome,

    // Aliases of `communityInfo.status` and `isRefreshing`. They are part of this feature's
    // interface, so do not remove them.
    status: info.data?.status,
    isCommunityGenerating: generation.isGenerating,
  };
}
