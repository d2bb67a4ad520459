import { useInfiniteQuery, type InfiniteData } from '@tanstack/react-query';
import { useMemo } from 'react';
import { queryClient } from '@/core/query';
import type { PostOrCommentGeneration } from '@/model';
import {
  communityQueryKeys,
  generateCommunityComments,
  getCommunityQueryKeyPrefix,
  hideCommunityComment,
  type CommunityCommentPage,
  type CommunityOwnerIds,
} from '../api';
import { postCommentsQuery } from './communityQueries';
import { flattenPagesToUniqueItems } from './flattenPagesToUniqueItems';
import { COMMUNITY_COMMENT_LIMIT, getCommentGenerationPrice } from './limits';
import { startPostOrCommentGeneration } from './orders';
import { getRunningContentGenerations, useRunningContentGenerations } from './runningGenerations';
import { updatePost } from './updatePost';
import { waitForRunningFetch } from './waitForRunningFetch';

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

/**
 * Deletes a comment on the server, and then in the cache. Rejects if the server does not delete the
 * comment, which then stays in the cache.
 */
async function deleteComment(
  owner: CommunityOwnerIds,
  postId: string,
  commentId: string,
): Promise<void> {
  const { commentCount } = await hideCommunityComment(owner.botId, postId, commentId);
  const prefix = getCommunityQueryKeyPrefix(owner);
  const queryKey = communityQueryKeys.comments(prefix, postId);
  const removeFromCache = () =>
    queryClient.setQueryData<CommentPages>(
      queryKey,
      (list) => list && removeComment(list, commentId, commentCount),
    );
  updatePost(queryClient, prefix, postId, { commentCount });
  removeFromCache();
  // A fetch that is running at the moment will store the comments and their number as they were
  // before the deletion. So remove the comment again afterwards.
  void waitForRunningFetch(queryClient, queryKey).then(removeFromCache);
}

interface PostCommentsOptions {
  owner: CommunityOwnerIds;
  postId: string;
  isEnabled: boolean;
  /**
   * The number of comments in the loaded post. Until the post is loaded, the number in the list of
   * comments is used.
   */
  countFromPost?: number;
}

/** The comments on a post, and what the user can do with them. */
export function usePostComments({ owner, postId, isEnabled, countFromPost }: PostCommentsOptions) {
  const query = useInfiniteQuery({ ...postCommentsQuery(owner, postId), enabled: isEnabled });
  const comments = useMemo(() => flattenPagesToUniqueItems(query.data?.pages), [query.data]);

  const isForThisPost = (generation: PostOrCommentGeneration) =>
    generation.target === 'comments' && generation.postId === postId;
  const isGeneratingComments = useRunningContentGenerations(owner).some(isForThisPost);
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
    commentsPrice: getCommentGenerationPrice(commentCount),
    /**
     * Rejects if the next page of comments cannot be loaded. The comments that are already loaded
     * stay.
     */
    loadMoreComments: async () => {
      await query.fetchNextPage({ throwOnError: true });
    },
    /** Rejects if the server does not start to generate comments. */
    generateComments: async () => {
      // Do not check `isGeneratingComments`, because it changes only on the next render. A quick
      // second press would then send a second request, and the user would pay twice.
      if (getRunningContentGenerations(owner).some(isForThisPost)) return;
      await startPostOrCommentGeneration({ ...owner, target: 'comments', postId }, () =>
        generateCommunityComments(owner.botId, postId),
      );
    },
    /** Rejects if the server does not delete the comment. The comment then stays in the list. */
    deleteComment: (commentId: string) => deleteComment(owner, postId, commentId),
  };
}
