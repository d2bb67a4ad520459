import { useInfiniteQuery, useQuery, type InfiniteData } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { activeCommunityRoleIdAtom, store, useAtomValue } from '@/core/state';
import {
  communityKeys,
  generateCommunityComments,
  hideCommunityComment,
  hideCommunityPost,
  type CommunityCommentPage,
} from '../api';
import {
  communityInfoQuery,
  communityPostQuery,
  isDeletedError,
  postCommentsQuery,
} from './communityQueries';
import { joinPages } from './joinPages';
import { COMMUNITY_COMMENT_LIMIT, getCommentsPrice } from './limits';
import {
  createOrderMatcher,
  generationsAtom,
  placeGenerationOrder,
  type GenerationOrder,
} from './orders';
import { updatePost } from './updatePost';
import { useCommunityFavorite } from './useCommunityFavorite';
import { useCommunityLikeMutation } from './useCommunityLikeMutation';
import { useCommunityRole } from './useCommunityRole';
import { useRunningGeneration } from './useRunningGeneration';

/** One post of the active role's community, with its comments. */
export function useCommunityPost(postId: string) {
  const activeRoleId = useAtomValue(activeCommunityRoleIdAtom);
  const { contacts, contact, owner, prefix, hasCommunity } = useCommunityRole(activeRoleId);
  const { botId } = owner;
  const enabled = hasCommunity && !!postId;

  // Use the cached info, because the feed has usually loaded it already.
  const info = useQuery({
    ...communityInfoQuery(owner),
    enabled: hasCommunity,
    staleTime: Infinity,
  });
  const postResult = useQuery({ ...communityPostQuery(owner, postId), enabled });
  const comments = useInfiniteQuery({ ...postCommentsQuery(owner, postId), enabled });
  useRunningGeneration(owner, info.data);

  const loadedPost = isDeletedError(postResult.error) ? undefined : postResult.data;
  const post = useMemo(
    () => loadedPost && { ...loadedPost, comments: joinPages(comments.data?.pages) },
    [loadedPost, comments.data],
  );

  const isCommentOrder = (order: GenerationOrder) =>
    createOrderMatcher(owner)(order) && order.target === 'comments' && order.postId === postId;
  const isGeneratingComments = useAtomValue(generationsAtom).some(isCommentOrder);
  const commentCount = post?.commentCount ?? comments.data?.pages[0]?.commentCount ?? 0;

  const togglePostLike = useCommunityLikeMutation(queryClient, prefix, botId);
  const togglePostFavorite = useCommunityFavorite(queryClient, prefix, botId);

  return {
    contacts,
    activeContact: contact,
    post,
    isLoading: info.isLoading || postResult.isLoading,
    /** Whether loading has failed. False if the post has been deleted. */
    isError: postResult.isError && !isDeletedError(postResult.error),
    retry: () => void postResult.refetch(),
    isLoadingComments: comments.isLoading || comments.isFetchingNextPage,
    isGeneratingComments,
    /**
     * Whether to show the button that loads more comments. Also true if the first page failed to
     * load, so that the user can try again.
     */
    hasMoreComments: comments.hasNextPage || comments.isLoadingError,
    /**
     * False until the existing comments are loaded, because generating new comments costs Pirra.
     */
    canGenerateComments:
      comments.isSuccess && !isGeneratingComments && commentCount < COMMUNITY_COMMENT_LIMIT,
    commentsPrice: getCommentsPrice(commentCount),
    /**
     * Rejects if the next page of comments cannot be loaded. The comments that are already loaded
     * stay.
     */
    loadMoreComments: async () => {
      await comments.fetchNextPage({ throwOnError: true });
    },
    isCommunityGenerating: info.data?.status === 'GENERATING',
    generateComments: async () => {
      if (store.get(generationsAtom).some(isCommentOrder)) return;
      await placeGenerationOrder({ ...owner, target: 'comments', postId }, () =>
        generateCommunityComments(botId, postId),
      );
    },
    toggleLike: async () => {
      if (post) await togglePostLike(post);
    },
    toggleFavorite: async () => {
      if (post) await togglePostFavorite(post);
    },
    deletePost: async () => {
      await hideCommunityPost(botId, postId);
      for (const queryKey of [communityKeys.posts(prefix), communityKeys.characterPosts(prefix)]) {
        void queryClient.invalidateQueries({ queryKey });
      }
    },
    deleteComment: async (commentId: string) => {
      const { commentCount: newCount } = await hideCommunityComment(botId, postId, commentId);
      updatePost(queryClient, prefix, postId, { commentCount: newCount });
      queryClient.setQueryData<InfiniteData<CommunityCommentPage>>(
        communityKeys.comments(prefix, postId),
        (comments) => comments && removeComment(comments, commentId, newCount),
      );
    },
  };
}

const removeComment = (
  comments: InfiniteData<CommunityCommentPage>,
  commentId: string,
  newCount: number,
): InfiniteData<CommunityCommentPage> => ({
  ...comments,
  pages: comments.pages.map((page) => ({
    ...page,
    items: page.items.filter(({ id }) => id !== commentId),
    commentCount: newCount,
    remainingCommentCapacity: COMMUNITY_COMMENT_LIMIT - newCount,
  })),
});
