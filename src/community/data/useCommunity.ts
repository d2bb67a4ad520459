import { activeCommunityRoleIdAtom, setActiveCommunityRoleId, useAtomValue } from '@/core/state';
import { getCurrentInfo } from './communityQueries';
import { publishPost } from './publishPost';
import { useCommunityFeed } from './useCommunityFeed';
import { useCommunityRole } from './useCommunityRole';
import { useCommunityWelcomeVisibility } from './useCommunityWelcomeVisibility';
import { useGeneratePostsForFeed } from './useGeneratePostsForFeed';
import { useLikeAndFavorite } from './useLikeAndFavorite';

export type UseCommunityResult = ReturnType<typeof useCommunity>;

/**
 * The community of the selected role: its posts, its info, and what the user can do there. If the
 * community has no posts yet, the AI writes the first ones, which can cost the user money.
 */
export function useCommunity() {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, profile, owner, hasCommunity } = useCommunityRole(activeRoleId);
  const { infoQuery, reload, ...feed } = useCommunityFeed(owner, hasCommunity);
  const { isGenerating, firstPostsError, generatePosts } = useGeneratePostsForFeed(
    owner,
    infoQuery,
  );
  const { welcomeVisible, dismissWelcome } = useCommunityWelcomeVisibility(owner, infoQuery);
  const { toggleLike, toggleFavorite } = useLikeAndFavorite(owner);

  const info = infoQuery.data;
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
    isCommunityInfoReady: getCurrentInfo(infoQuery) !== undefined,

    allPosts: feed.posts,
    isLoadingMore: feed.isLoadingMore,
    hasMorePosts: feed.hasMorePosts,
    loadMorePosts: feed.loadMorePosts,
    isLoading: feed.isLoading,
    /**
     * Also true if the role is not on the server yet. `error` is null in this case, and the
     * community loads by itself as soon as the role has been uploaded.
     */
    isError: isRoleMissingOnServer || feed.isError,
    error: feed.error,
    /** Loads the info and the existing posts again, for free. Never rejects. */
    retryCommunity: reload,

    /**
     * Asks the AI to write new posts, for which the user pays. Rejects if the generation cannot
     * start.
     */
    refreshCommunity: generatePosts,
    /** Whether the AI is writing posts or comments. */
    isRefreshing: isGenerating,
    /** The same as `isRefreshing`. */
    isCommunityGenerating: isGenerating,
    /** Why the AI could not write the first posts. */
    firstRefreshError: firstPostsError,

    toggleLike,
    toggleFavorite,
    publishPost,

    /** Undefined until the community's info is loaded. */
    space:
      activeRoleId && info
        ? { roleId: activeRoleId, posts: feed.posts, welcomeVisible }
        : undefined,
    dismissWelcome,
  };
}
