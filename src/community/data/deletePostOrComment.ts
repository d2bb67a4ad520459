import type { InfiniteData } from '@tanstack/react-query';
import { sendInOrderPerRecord } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  communityQueryKeys,
  getCommunityQueryKeyPrefix,
  hideCommunityComment,
  hideCommunityPost,
  type CommunityCommentPage,
  type CommunityOwnerIds,
} from '../api';
import { COMMUNITY_COMMENT_LIMIT } from './limits';
import { updatePost } from './updatePost';
import { waitForRunningFetch } from './waitForRunningFetch';

type CommentPages = InfiniteData<CommunityCommentPage>;

/**
 * Deletes a post, which the server calls "hiding". Rejects if the server does not delete the post.
 * Keeps the post in the cache, because the post's screen still shows it while closing.
 */
export async function deletePost(owner: CommunityOwnerIds, postId: string): Promise<void> {
  await hideCommunityPost(owner.botId, postId);
  const prefix = getCommunityQueryKeyPrefix(owner);
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.posts(prefix) });
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.characterPosts(prefix) });
}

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
export async function deleteComment(
  owner: CommunityOwnerIds,
  postId: string,
  commentId: string,
): Promise<void> {
  const prefix = getCommunityQueryKeyPrefix(owner);
  // Each response contains the new number of comments, so send the deletions one after another.
  // Otherwise, an older number could arrive last.
  const { commentCount } = await sendInOrderPerRecord(`comments on community post ${postId}`, () =>
    hideCommunityComment(owner.botId, postId, commentId),
  );
  updatePost(queryClient, prefix, postId, { commentCount });

  const queryKey = communityQueryKeys.comments(prefix, postId);
  const removeFromCache = () =>
    queryClient.setQueryData<CommentPages>(
      queryKey,
      (list) => list && removeComment(list, commentId, commentCount),
    );
  removeFromCache();
  // A fetch that is running at the moment will store the deleted comment again, so remove the
  // comment once more afterwards.
  void waitForRunningFetch(queryClient, queryKey).then(removeFromCache);
}
