import type { QueryKey } from '@tanstack/react-query';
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
import { updatePost } from '../data/updatePost';
import { waitForRunningFetch } from '../data/waitForRunningFetch';

/**
 * Rejects if `signal` is aborted, or if the comments or the posts on the role's page cannot be
 * loaded. Does not reject if the feed cannot be loaded, because the feed then shows a button to try
 * again.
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
  const prefix = getCommunityQueryKeyPrefix(job);
  // Also reload all opened posts with their comments: if the generation was started on another
  // device or before a restart, the app does not know whether the AI wrote posts or comments.
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.allPosts(prefix) });
  // The role may have written some of the new posts, so reload the posts on its page as well.
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.characterPosts(prefix) });
  const feedReload = queryClient.invalidateQueries({ queryKey: communityQueryKeys.posts(prefix) });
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
  const prefix = getCommunityQueryKeyPrefix(job);
  await replaceCachedPages(communityQueryKeys.comments(prefix, postId), firstPage, signal);
  const { commentCount, displayCommentCount } = post;
  updatePost(queryClient, prefix, postId, { commentCount, displayCommentCount });
}

async function reloadPostsByRole(job: CommunityJob, signal: AbortSignal): Promise<void> {
  const request = getCharacterPosts(job.botId, job.roleId, undefined, WITHOUT_ERROR_TOASTS);
  const firstPage = await rejectIfAborted(signal, request);
  const prefix = getCommunityQueryKeyPrefix(job);
  await replaceCachedPages(communityQueryKeys.characterPosts(prefix), firstPage, signal);
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.posts(prefix) });
}

/** Replaces all cached pages of a list with the newly fetched first page. */
async function replaceCachedPages(
  queryKey: QueryKey,
  firstPage: object,
  signal: AbortSignal,
): Promise<void> {
  // If this list is being loaded, wait until the request ends. Otherwise, its response would
  // later restore the old pages.
  await rejectIfAborted(signal, waitForRunningFetch(queryClient, queryKey));
  queryClient.setQueryData(queryKey, { pages: [firstPage], pageParams: [undefined] });
}
