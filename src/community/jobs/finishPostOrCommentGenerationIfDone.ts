import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { clearCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import { toast } from '@/platform/toast';
import { getCommunity, type CommunityInfo } from '../api';
import { communityInfoQuery } from '../data/communityQueries';
import { reloadGeneratedContent } from './reloadGeneratedContent';

/** Removes a job from the stored list, unless it was started again in the meantime. */
export const removePostOrCommentGenerationJob = (job: CommunityJob): void =>
  clearCommunityJob(job.profileId, job.roleId, job.botId, job.target, job.startedAt);

function getGenerationState({ status }: CommunityInfo): 'running' | 'succeeded' | 'failed' {
  if (status === 'GENERATING') return 'running';
  return status === 'IDLE' ? 'succeeded' : 'failed';
}

/**
 * Puts the fetched `info` into the cache. If the user has changed the settings during the request,
 * keeps the user's settings. `settingsBefore` are the cached settings from before the request.
 */
const cacheInfo = (
  job: CommunityJob,
  info: CommunityInfo,
  settingsBefore: CommunityInfo['settings'] | undefined,
): void =>
  void queryClient.setQueryData(communityInfoQuery(job).queryKey, (cachedInfo) => {
    const hasUserChangedSettings = cachedInfo && cachedInfo.settings !== settingsBefore;
    return hasUserChangedSettings ? { ...info, settings: cachedInfo.settings } : info;
  });

/**
 * Asks the server whether a generation has ended. If so, loads the new posts or comments, and
 * removes the job from the stored list. If this function rejects, the job is still in the list, so
 * that the caller can check the job again later.
 */
export async function finishPostOrCommentGenerationIfDone(
  job: CommunityJob,
  signal: AbortSignal,
): Promise<void> {
  const settingsBefore = queryClient.getQueryData(communityInfoQuery(job).queryKey)?.settings;
  const info = await rejectIfAborted(signal, getCommunity(job.botId, WITHOUT_ERROR_TOASTS));
  const state = getGenerationState(info);

  // While comments are generated, keep the old info. With the status "GENERATING", the feed would
  // show that new posts are being generated.
  const isWritingComments = state === 'running' && job.target === 'comments';
  if (!isWritingComments) cacheInfo(job, info, settingsBefore);
  if (state === 'running') return;

  if (state === 'succeeded') await reloadGeneratedContent(job, signal);
  removePostOrCommentGenerationJob(job);
  // The server refunds failed jobs, so load the balance again.
  void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  if (state === 'failed') {
    toast.error(
      job.target === 'comments'
        ? i18n.t('生成失败，请稍后重试')
        : i18n.t('社群更新失败，请稍后再试'),
    );
  }
}
