import { useQuery } from '@tanstack/react-query';
import { useMemo } from 'react';
import { activeCommunityRoleIdAtom, useAtomValue } from '@/core/state';
import { communityInfoQuery, communityPostQuery, isPostDeletedError } from './communityQueries';
import { deleteComment, deletePost } from './deletePostOrComment';
import { applyReactions, pendingReactionsAtom } from './postReactions';
import { useCommentGeneration } from './useCommentGeneration';
import { useCommunityRole } from './useCommunityRole';
import { useLikeAndFavorite } from './useLikeAndFavorite';
import { usePostComments } from './usePostComments';
import { useReloadPostsWhenGenerated } from './useReloadPostsWhenGenerated';

/**
 * One post with its comments. The post must belong to the community of the selected role, which is
 * the only community whose posts the user can open.
 */
export function useCommunityPost(postId: string) {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, owner, hasCommunity } = useCommunityRole(activeRoleId);
  const isEnabled = hasCommunity && !!postId;

  // If the feed has already loaded the community's info, do not fetch the info again.
  const info = useQuery({
    ...communityInfoQuery(owner),
    enabled: hasCommunity,
    staleTime: Infinity,
  });
  useReloadPostsWhenGenerated(owner, info.data);

  const postQuery = useQuery({ ...communityPostQuery(owner, postId), enabled: isEnabled });
  const isDeleted = isPostDeletedError(postQuery.error);
  const loadedPost = isDeleted ? undefined : postQuery.data;
  const comments = usePostComments(owner, postId, isEnabled);
  const reactions = useAtomValue(pendingReactionsAtom);
  const post = useMemo(
    () => loadedPost && { ...applyReactions(loadedPost, reactions), comments: comments.items },
    [loadedPost, reactions, comments.items],
  );
  const { toggleLike, toggleFavorite } = useLikeAndFavorite(owner);
  const commentGeneration = useCommentGeneration(owner, postId, post?.commentCount ?? 0);

  return {
    contacts,
    activeContact: contact,

    /** Undefined while the post is loading, after an error, and if the post has been deleted. */
    post,
    isLoading: postQuery.isLoading,
    /** Whether the post could not be loaded. False if the post has been deleted. */
    isError: postQuery.isLoadingError && !isDeleted,
    retry: () => void postQuery.refetch(),
    /** Never rejects: shows a toast if the like cannot be saved. */
    toggleLike: async () => {
      if (post) await toggleLike(post);
    },
    /** Never rejects: shows a toast if the change cannot be saved. */
    toggleFavorite: async () => {
      if (post) await toggleFavorite(post);
    },
    /** Rejects if the server does not delete the post. */
    deletePost: () => deletePost(owner, postId),

    isLoadingComments: comments.isLoading,
    hasMoreComments: comments.hasMore,
    loadMoreComments: comments.loadMore,
    /** Rejects if the server does not delete the comment. The comment then stays in the list. */
    deleteComment: (commentId: string) => deleteComment(owner, postId, commentId),

    /**
     * Whether the server is generating posts or comments for the community. Does not include
     * requests that the server has not accepted yet.
     */
    isCommunityGenerating: info.data?.status === 'GENERATING',
    ...commentGeneration,
    /**
     * False until the existing comments are loaded, so that users do not pay for new comments
     * before they see the existing ones.
     */
    canGenerateComments: comments.hasLoaded && commentGeneration.canGenerateComments,
  };
}
