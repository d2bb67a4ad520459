import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { activeCommunityRoleIdAtom, useAtomValue } from '@/core/state';
import {
  communityQueryKeys,
  getCommunityQueryKeyPrefix,
  hideCommunityPost,
  type CommunityOwnerIds,
} from '../api';
import { communityInfoQuery, communityPostQuery, isPostDeletedError } from './communityQueries';
import { useCommunityRole } from './useCommunityRole';
import { usePostComments } from './usePostComments';
import { useLikeAndFavorite } from './useLikeAndFavorite';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

/**
 * Deletes a post, which the server calls "hiding". Keeps the post in the cache, because the post's
 * screen still shows it while closing.
 */
async function deletePost(owner: CommunityOwnerIds, postId: string): Promise<void> {
  await hideCommunityPost(owner.botId, postId);
  const prefix = getCommunityQueryKeyPrefix(owner);
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.posts(prefix) });
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.characterPosts(prefix) });
}

/**
 * One post with its comments. The post must belong to the community of the selected role, which is
 * the only community whose posts the user can open.
 */
export function useCommunityPost(postId: string) {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, owner, prefix, hasCommunity } = useCommunityRole(activeRoleId);
  const isEnabled = hasCommunity && !!postId;

  // If the feed has already loaded the community's info, do not fetch the info again.
  const info = useQuery({
    ...communityInfoQuery(owner),
    enabled: hasCommunity,
    staleTime: Infinity,
  });
  useReloadPostsWhenGenerated(owner, info.data);

  const postResult = useQuery({ ...communityPostQuery(owner, postId), enabled: isEnabled });
  const isDeleted = isPostDeletedError(postResult.error);
  const loadedPost = isDeleted ? undefined : postResult.data;
  const { comments, ...commentStateAndActions } = usePostComments({
    owner,
    postId,
    isEnabled,
    countFromPost: loadedPost?.commentCount,
  });
  const post = useMemo(() => loadedPost && { ...loadedPost, comments }, [loadedPost, comments]);

  const toggles = useLikeAndFavorite(prefix, owner.botId);

  return {
    contacts,
    activeContact: contact,
    post,
    isLoading: postResult.isLoading,
    /** Whether the post could not be loaded. False if the post has been deleted. */
    isError: postResult.isError && !isDeleted,
    retry: () => void postResult.refetch(),
    /**
     * Whether the server is generating posts or comments for the community. Does not include
     * requests that the server has not accepted yet.
     */
    isCommunityGenerating: info.data?.status === 'GENERATING',
    /** Never rejects: shows a toast if the like cannot be saved. */
    toggleLike: async () => {
      if (post) await toggles.toggleLike(post);
    },
    /** Never rejects: shows a toast if the change cannot be saved. */
    toggleFavorite: async () => {
      if (post) await toggles.toggleFavorite(post);
    },
    /** Rejects if the server does not delete the post. */
    deletePost: () => deletePost(owner, postId),

    // These are the states and functions for the comments, such as `isLoadingComments` and
    // `loadMoreComments`. The comments themselves are part of `post`.
    ...commentStateAndActions,
  };
}
