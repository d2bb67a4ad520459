import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { rejectIfAborted } from '@/core/events';
import { queryClient } from '@/core/query';
import type { CommunityJob } from '@/model';
import {
  communityQueryKeys,
  getCharacterPosts,
  getCommunityComments,
  getCommunityPost,
  getCommunityQueryKeyPrefix,
} from '../api';
import { communityPostsQuery, postCommentsQuery, rolePostsQuery } from '../data/communityQueries';
import { updatePost } from '../data/updatePost';
import { waitForRunningFetch } from '../data/waitForRunningFetch';

/**
 * Loads the posts or comments that a job has generated, and puts them into the cache. Rejects if
 * `signal` is aborted, or if the comments or the posts on the role's page cannot be loaded. Does not
 * reject if the feed cannot be loaded, because the feed then shows a button to try again.
 */
export function reloadGeneratedContent(job: CommunityJob, signal: AbortSignal): Promise<void> {
  switch (job.target) {
    case 'feed':
      return reloadFeed(job, signal);
    case 'comments':
      return reloadComments(job, job.postId, signal);
    case 'author':
      return reloadPostsByRole(job, signal);
  }
}

async function reloadFeed(job: CommunityJob, signal: AbortSignal): Promise<void> {
  // Also reload all opened posts with their comments: if the generation was started on another
  // device or before a restart, the app does not know whether the AI wrote posts or comments.
  const openedPostsKey = communityQueryKeys.allPosts(getCommunityQueryKeyPrefix(job));
  void queryClient.invalidateQueries({ queryKey: openedPostsKey });
  // The role may have written some of the new posts, so reload the posts on its page as well.
  void queryClient.invalidateQueries({ queryKey: rolePostsQuery(job).queryKey });
  const feedReload = queryClient.invalidateQueries({ queryKey: communityPostsQuery(job).queryKey });
  await rejectIfAborted(signal, feedReload);
}

async function reloadComments(
  job: CommunityJob,
  postId: string,
  signal: AbortSignal,
): Promise<void> {
  const { roleId, botId } = job;
  const requests = Promise.all([
    getCommunityComments(botId, roleId, postId, undefined, WITHOUT_ERROR_TOASTS),
    getCommunityPost(botId, roleId, postId, WITHOUT_ERROR_TOASTS),
  ]);
  const [firstPage, post] = await rejectIfAborted(signal, requests);

  const { queryKey } = postCommentsQuery(job, postId);
  // If a request for the comments is already running, wait for its end. Otherwise, its response
  // would later restore the old comments.
  await rejectIfAborted(signal, waitForRunningFetch(queryClient, queryKey));
  queryClient.setQueryData(queryKey, { pages: [firstPage], pageParams: [undefined] });
  updatePost(queryClient, getCommunityQueryKeyPrefix(job), postId, {
    commentCount: post.commentCount,
    displayCommentCount: post.displayCommentCount,
  });
}

async function reloadPostsByRole(job: CommunityJob, signal: AbortSignal): Promise<void> {
  const request = getCharacterPosts(job.botId, job.roleId, undefined, WITHOUT_ERROR_TOASTS);
  const firstPage = await rejectIfAborted(signal, request);

  const { queryKey } = rolePostsQuery(job);
  // If a request for the posts is already running, wait for its end. Otherwise, its response would
  // later restore the old posts.
  await rejectIfAborted(signal, waitForRunningFetch(queryClient, queryKey));
  queryClient.setQueryData(queryKey, { pages: [firstPage], pageParams: [undefined] });
  void queryClient.invalidateQueries({ queryKey: communityPostsQuery(job).queryKey });
}
