import { activeCommunityRoleIdAtom, setActiveCommunityRoleId, useAtomValue } from '@/core/state';
import { getCurrentInfo } from './communityQueries';
import { publishPost } from './publishPost';
import { useCommunityFeed } from './useCommunityFeed';
import { useCommunityRole } from './useCommunityRole';
import { useCommunityWelcomeVisibility } from './useCommunityWelcomeVisibility';
import { useGeneratePostsForFeed } from './useGeneratePostsForFeed';
import { useLikeAndFavorite } from './useLikeAndFavorite';

export type UseCommunityResult = ReturnType<typeof useCommunity>;

/** The community of the selected role: its posts, its info, and what the user can do there. */
export function useCommunity() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, profile, owner, prefix, hasCommunity } =
    useCommunityRole(activeRoleId);
  const feed = useCommunityFeed(owner, hasCommunity);
  const generation = useGeneratePostsForFeed(owner, feed.infoQuery);
  const welcome = useCommunityWelcomeVisibility(owner, feed.infoQuery);
  const { toggleLike, toggleFavorite } = useLikeAndFavorite(prefix, owner.botId);

  const info = feed.infoQuery.data;
  const isRoleMissingOnServer = !!contact && !owner.botId;
  return {
    contacts,
    activeRoleId,
    activeContact: contact,
    profile,
    /**
     * Selects the role whose community is shown. To switch roles on the feed screen, change the
     * `contactId` of its route instead. Otherwise, the feed shows only a loading indicator.
     */
    activateCommunity: setActiveCommunityRoleId,

    communityInfo: info,
    status: info?.status,
    /**
     * Whether `communityInfo` is up to date: loaded without an error, and not being loaded again.
     */
    isCommunityInfoReady: getCurrentInfo(feed.infoQuery) !== undefined,

    isLoading: feed.isLoading,
    /**
     * Also true if the role is not on the server yet. `error` is null in this case, and the
     * community loads by itself as soon as the role has been uploaded.
     */
    isError: isRoleMissingOnServer || feed.isError,
    error: feed.error,
    /** Loads the info and the posts again. Never rejects. */
    retryCommunity: feed.reload,

    allPosts: feed.posts,
    isLoadingMore: feed.isLoadingMore,
    hasMorePosts: feed.hasMorePosts,
    loadMorePosts: feed.loadMorePosts,
    toggleLike,
    toggleFavorite,
    publishPost,

    /**
     * Asks the AI to write new posts, for which the user pays. To load the existing posts again,
     * use `retryCommunity`.
     */
    refreshCommunity: generation.generatePosts,
    /** Whether the AI is writing posts or comments. The same as `isCommunityGenerating`. */
    isRefreshing: generation.isGenerating,
    isCommunityGenerating: generation.isGenerating,
    /** Why the AI could not write the first posts. */
    firstRefreshError: generation.firstPostsError,

    /** Undefined until the community's info is loaded. */
    space:
      activeRoleId && info
        ? { roleId: activeRoleId, posts: feed.posts, welcomeVisible: welcome.welcomeVisible }
        : undefined,
    dismissWelcome: welcome.dismissWelcome,
  };
}
