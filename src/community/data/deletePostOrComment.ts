import type { InfiniteData } from '@tanstack/react-query';
import { sendInOrderPerRecord } from '@/core/events';
import { queryClient } from '@/core/query';
import {
  getCommunityQueryKeyPrefix,
  hideCommunityComment,
  hideCommunityPost,
  type CommunityCommentPage,
  type CommunityOwnerIds,
} from '../api';
import { communityPostsQuery, postCommentsQuery, rolePostsQuery } from './communityQueries';
import { updatePost } from './updatePost';
import { waitForRunningFetch } from './waitForRunningFetch';

/**
 * Deletes a post, which the server calls "hiding". Rejects if the server does not delete the post.
 * Keeps the post in the cache, because the post's screen still shows it while closing.
 */
export async function deletePost(owner: CommunityOwnerIds, postId: string): Promise<void> {
  await hideCommunityPost(owner.botId, postId);
  void queryClient.invalidateQueries({ queryKey: communityPostsQuery(owner).queryKey });
  void queryClient.invalidateQueries({ queryKey: rolePostsQuery(owner).queryKey });
}

const removeComment = <Comments extends InfiniteData<CommunityCommentPage>>(
  comments: Comments,
  commentId: string,
): Comments => ({
  ...comments,
  pages: comments.pages.map((page) => ({
    ...page,
    items: page.items.filter(({ id }) => id !== commentId),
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
  // Each response contains the new number of comments, so send the deletions one after another.
  // Otherwise, an older number could arrive last.
  const { commentCount } = await sendInOrderPerRecord(`comments on community post ${postId}`, () =>
    hideCommunityComment(owner.botId, postId, commentId),
  );
  updatePost(queryClient, getCommunityQueryKeyPrefix(owner), postId, { commentCount });

  const { queryKey } = postCommentsQuery(owner, postId);
  const removeFromCache = () =>
    queryClient.setQueryData(
      queryKey,
      (comments) => comments && removeComment(comments, commentId),
    );
  removeFromCache();
  // A fetch that is running at the moment will store the deleted comment again, so remove the
  // comment once more afterwards.
  void waitForRunningFetch(queryClient, queryKey).then(removeFromCache);
}
