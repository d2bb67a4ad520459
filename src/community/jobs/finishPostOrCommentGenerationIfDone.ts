import type { QueryKey } from '@tanstack/react-query';
import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { clearCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import { toast } from '@/platform/toast';
import {
  communityQueryKeys,
  getCharacterPosts,
  getCommunity,
  getCommunityComments,
  getCommunityPost,
  getCommunityQueryKeyPrefix,
  type CommunityInfo,
} from '../api';
import { updatePost } from '../data/updatePost';
import { waitForRunningFetch } from '../data/waitForRunningFetch';

/** Removes a job from the stored list, unless it was started again in the meantime. */
export const removePostOrCommentGenerationJob = ({
  profileId,
  roleId,
  botId,
  target,
  startedAt,
}: CommunityJob): void => clearCommunityJob(profileId, roleId, botId, target, startedAt);

/**
 * Checks once whether a generation job has ended. If so, loads the new posts or comments, and
 * removes the job from the stored list. If this function rejects, the job stays in the list and is
 * checked again later.
 */
export async function finishPostOrCommentGenerationIfDone(
  job: CommunityJob,
  signal: AbortSignal,
): Promise<void> {
  const settingsBefore = readCachedCommunity(job)?.settings;
  const info = await rejectIfAborted(signal, getCommunity(job.botId, WITHOUT_ERROR_TOASTS));
  const storeInfo = () => cacheCommunity(job, info, settingsBefore);

  switch (info.status) {
    case 'GENERATING':
      // The status is also "GENERATING" while the server generates comments. Do not store the
      // status in that case, or the feed would show that new posts are being generated.
      if (job.target !== 'comments') storeInfo();
      return;
    case 'IDLE':
      storeInfo();
      await loadGenerationResult(job, signal);
      finishJob(job);
      return;
    default:
      // All other states mean that the generation has failed.
      storeInfo();
      finishJob(job);
      showGenerationFailure(job.target);
  }
}

function loadGenerationResult(job: CommunityJob, signal: AbortSignal): Promise<void> {
  switch (job.target) {
    case 'feed':
      return reloadFeed(job, signal);
    case 'comments':
      return reloadComments(job, job.postId, signal);
    case 'author':
      return reloadAuthorPosts(job, signal);
  }
}

function finishJob(job: CommunityJob): void {
  removePostOrCommentGenerationJob(job);
  // The server refunds failed jobs, so load the balance again.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
}

const getCommunityQueryKey = (job: CommunityJob) =>
  communityQueryKeys.info(getCommunityQueryKeyPrefix(job));

const readCachedCommunity = (job: CommunityJob) =>
  queryClient.getQueryData<CommunityInfo>(getCommunityQueryKey(job));

/**
 * Puts the fetched `info` into the cache. If the user has changed the settings during the request,
 * keeps the user's settings. `settingsBefore` are the cached settings from before the request.
 */
function cacheCommunity(
  job: CommunityJob,
  info: CommunityInfo,
  settingsBefore: CommunityInfo['settings'] | undefined,
): void {
  const settings = readCachedCommunity(job)?.settings;
  const areSettingsNewer = settings && settings !== settingsBefore;
  queryClient.setQueryData(
    getCommunityQueryKey(job),
    areSettingsNewer ? { ...info, settings } : info,
  );
}

/**
 * Reloads the posts, or marks them as outdated if no screen shows them. Rejects only if `signal` is
 * aborted. After any other failure, the feed shows an error with a button to try again.
 */
async function reloadFeed(job: CommunityJob, signal: AbortSignal): Promise<void> {
  const prefix = getCommunityQueryKeyPrefix(job);
  // Also reload the comments, and the posts that were opened on their own screen. If the generation
  // was started on another device, or before the app restarted, the app does not know whether the
  // server has generated posts or comments.
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.allPosts(prefix) });
  // Reload the page of the role as well, because the role may have written some of the new posts.
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.characterPosts(prefix) });
  await rejectIfAborted(
    signal,
    queryClient.invalidateQueries({ queryKey: communityQueryKeys.posts(prefix), exact: true }),
  );
}

/**
 * Loads the comments of a post again. Rejects if a request fails, so that the job is checked again
 * later. `invalidateQueries` would never reject, so do not use it here.
 */
async function reloadComments(
  job: CommunityJob,
  postId: string,
  signal: AbortSignal,
): Promise<void> {
  const { roleId, botId } = job;
  const prefix = getCommunityQueryKeyPrefix(job);
  const [firstPage, post] = await rejectIfAborted(
    signal,
    Promise.all([
      getCommunityComments(botId, roleId, postId, undefined, WITHOUT_ERROR_TOASTS),
      getCommunityPost(botId, roleId, postId, WITHOUT_ERROR_TOASTS),
    ]),
  );
  await replaceCachedList(communityQueryKeys.comments(prefix, postId), firstPage, signal);
  const { commentCount, displayCommentCount } = post;
  updatePost(queryClient, prefix, postId, { commentCount, displayCommentCount });
}

/** Loads the posts of the community's role into the query cache. Rejects if the request fails. */
async function reloadAuthorPosts(job: CommunityJob, signal: AbortSignal): Promise<void> {
  const prefix = getCommunityQueryKeyPrefix(job);
  const firstPage = await rejectIfAborted(
    signal,
    getCharacterPosts(job.botId, job.roleId, undefined, WITHOUT_ERROR_TOASTS),
  );
  await replaceCachedList(communityQueryKeys.characterPosts(prefix), firstPage, signal);
  void queryClient.invalidateQueries({ queryKey: communityQueryKeys.posts(prefix) });
}

/** Replaces all cached pages of a list with the newly fetched first page. */
async function replaceCachedList(
  queryKey: QueryKey,
  firstPage: object,
  signal: AbortSignal,
): Promise<void> {
  // If the user is loading another page at the moment, wait for it. Its response would restore the
  // old pages.
  await rejectIfAborted(signal, waitForRunningFetch(queryClient, queryKey));
  queryClient.setQueryData(queryKey, { pages: [firstPage], pageParams: [undefined] });
}

function showGenerationFailure(target: CommunityJob['target']): void {
  toast.error(
    target === 'comments' ? i18n.t('生成失败，请稍后重试') : i18n.t('社群更新失败，请稍后再试'),
  );
}
