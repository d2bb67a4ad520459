import { useInfiniteQuery, type InfiniteData } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import { store, useAtomValue } from '@/core/state';
import {
  communityKeys,
  generateCommunityComments,
  getCommunityKeyPrefix,
  hideCommunityComment,
  type CommunityCommentPage,
  type CommunityOwner,
} from '../api';
import { postCommentsQuery } from './communityQueries';
import { joinPages } from './joinPages';
import { COMMUNITY_COMMENT_LIMIT, getCommentsPrice } from './limits';
import {
  createOrderMatcher,
  placeGenerationOrder,
  runningGenerationsAtom,
  type GenerationOrder,
} from './orders';
import { updatePost } from './updatePost';

type CommentPages = InfiniteData<CommunityCommentPage>;

const removeComment = (list: CommentPages, commentId: string, newCount: number): CommentPages => ({
  ...list,
  pages: list.pages.map((page) => ({
    ...page,
    items: page.items.filter(({ id }) => id !== commentId),
    commentCount: newCount,
    remainingCommentCapacity: COMMUNITY_COMMENT_LIMIT - newCount,
  })),
});

interface PostCommentsOptions {
  owner: CommunityOwner;
  postId: string;
  isEnabled: boolean;
  /**
   * The number of comments according to the post. While the post is not loaded, the number in the
   * list of comments is used.
   */
  countFromPost?: number;
}

/** The comments on a post, and what the user can do with them. */
export function usePostComments({ owner, postId, isEnabled, countFromPost }: PostCommentsOptions) {
  const query = useInfiniteQuery({ ...postCommentsQuery(owner, postId), enabled: isEnabled });
  const comments = useMemo(() => joinPages(query.data?.pages), [query.data]);

  const isCommentOrder = (order: GenerationOrder) =>
    createOrderMatcher(owner)(order) && order.target === 'comments' && order.postId === postId;
  const isGeneratingComments = useAtomValue(runningGenerationsAtom).some(isCommentOrder);
  const commentCount = countFromPost ?? query.data?.pages[0]?.commentCount ?? 0;

  return {
    comments,
    isLoadingComments: query.isLoading || query.isFetchingNextPage,
    isGeneratingComments,
    /**
     * Whether to show the button that loads more comments. Also true if the first page failed to
     * load, so that the user can try again.
     */
    hasMoreComments: query.hasNextPage || query.isLoadingError,
    /**
     * False until the existing comments are loaded, so that users do not pay for new comments
     * before they see the existing ones.
     */
    canGenerateComments:
      query.isSuccess && !isGeneratingComments && commentCount < COMMUNITY_COMMENT_LIMIT,
    commentsPrice: getCommentsPrice(commentCount),
    /**
     * Rejects if the next page of comments cannot be loaded. The comments that are already loaded
     * stay.
     */
    loadMoreComments: async () => {
      await query.fetchNextPage({ throwOnError: true });
    },
    /** Rejects if the server does not start to generate comments. */
    generateComments: async () => {
      if (store.get(runningGenerationsAtom).some(isCommentOrder)) return;
      await placeGenerationOrder({ ...owner, target: 'comments', postId }, () =>
        generateCommunityComments(owner.botId, postId),
      );
    },
    /** Rejects if the server does not delete the comment. The comment then stays in the list. */
    deleteComment: async (commentId: string) => {
      const { commentCount: newCount } = await hideCommunityComment(owner.botId, postId, commentId);
      const prefix = getCommunityKeyPrefix(owner);
      updatePost(queryClient, prefix, postId, { commentCount: newCount });
      queryClient.setQueryData<CommentPages>(
        communityKeys.comments(prefix, postId),
        (list) => list && removeComment(list, commentId, newCount),
      );
    },
  };
}
