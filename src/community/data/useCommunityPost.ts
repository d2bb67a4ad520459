import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { activeCommunityRoleIdAtom, useAtomValue } from '@/core/state';
import { communityKeys, hideCommunityPost } from '../api';
import { communityInfoQuery, communityPostQuery, isPostDeletedError } from './communityQueries';
import { useToggleCommunityFavorite } from './useToggleCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { usePostComments } from './usePostComments';
import { useWatchRunningGeneration } from './useWatchRunningGeneration';

/** One post of the selected role's community, with its comments. */
export function useCommunityPost(postId: string) {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, owner, prefix, hasCommunity } = useCommunityRole(activeRoleId);
  const { botId } = owner;
  const isEnabled = hasCommunity && !!postId;

  // Use the cached info, because the feed has usually loaded it already.
  const info = useQuery({
    ...communityInfoQuery(owner),
    enabled: hasCommunity,
    staleTime: Infinity,
  });
  useWatchRunningGeneration(owner, info.data);

  const postResult = useQuery({ ...communityPostQuery(owner, postId), enabled: isEnabled });
  const isDeleted = isPostDeletedError(postResult.error);
  const loadedPost = isDeleted ? undefined : postResult.data;
  const commentList = usePostComments({
    owner,
    postId,
    isEnabled,
    countFromPost: loadedPost?.commentCount,
  });
  const { comments } = commentList;
  const post = useMemo(() => loadedPost && { ...loadedPost, comments }, [loadedPost, comments]);

  const togglePostLike = useCommunityLikeMutation(queryClient, prefix, botId);
  const togglePostFavorite = useToggleCommunityFavorite(queryClient, prefix, botId);

  return {
    contacts,
    activeContact: contact,
    post,
    isLoading: info.isLoading || postResult.isLoading,
    /**
     * Whether loading the post has failed. False if the post has been deleted. An error of `info`
     * does not count, because the post can be shown without the info.
     */
    isError: postResult.isError && !isDeleted,
    retry: () => void postResult.refetch(),
    /** Whether new posts are being generated for the community. */
    isCommunityGenerating: info.data?.status === 'GENERATING',
    /** Never rejects: shows a toast if the like cannot be saved. */
    toggleLike: async () => {
      if (post) await togglePostLike(post);
    },
    /** Never rejects: shows a toast if the change cannot be saved. */
    toggleFavorite: async () => {
      if (post) await togglePostFavorite(post);
    },
    /** Rejects if the server does not delete the post. */
    deletePost: async () => {
      await hideCommunityPost(botId, postId);
      for (const queryKey of [communityKeys.posts(prefix), communityKeys.characterPosts(prefix)]) {
        void queryClient.invalidateQueries({ queryKey });
      }
    },

    // For these properties, see `usePostComments`.
    isLoadingComments: commentList.isLoadingComments,
    isGeneratingComments: commentList.isGeneratingComments,
    hasMoreComments: commentList.hasMoreComments,
    canGenerateComments: commentList.canGenerateComments,
    commentsPrice: commentList.commentsPrice,
    loadMoreComments: commentList.loadMoreComments,
    generateComments: commentList.generateComments,
    deleteComment: commentList.deleteComment,
  };
}
