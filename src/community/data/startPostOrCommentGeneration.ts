import { getServerError, mayServerHaveProcessedRequest, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { watchCommunityJob } from '@/core/state';
import type { PostOrCommentGeneration } from '@/model';
import {
  generateCommunity,
  getCommunity,
  type CommunityAutoPostSettings,
  type CommunityInfo,
  type CommunityOwnerIds,
} from '../api';
import { communityInfoQuery } from './communityQueries';
import { getCommunityGenerationMode } from './generationSettings';
import { requestGenerationOnce } from './runningGenerations';

const HTTP_CONFLICT = 409;

/**
 * Loads the community's info, which the screens then show, and returns its status. Returns
 * undefined if the request fails or the user signs out.
 */
async function reloadCommunityStatus(
  owner: CommunityOwnerIds,
  signal: AbortSignal,
): Promise<CommunityInfo['status'] | undefined> {
  const info = await getCommunity(owner.botId, WITHOUT_ERROR_TOASTS).catch(() => undefined);
  if (!info || signal.aborted) return undefined;
  queryClient.setQueryData(communityInfoQuery(owner).queryKey, info);
  return info.status;
}

/**
 * Finds out whether the server has started a generation although the request has failed. This
 * happens if the response is lost.
 */
async function checkFailedRequest(
  generation: PostOrCommentGeneration,
  error: unknown,
  signal: AbortSignal,
): Promise<'started' | 'not started' | 'unknown'> {
  if (getServerError(error).status === HTTP_CONFLICT) {
    // Another generation is running. Load the status, so that the screens show that generation.
    await reloadCommunityStatus(generation, signal);
    return 'not started';
  }
  if (!mayServerHaveProcessedRequest(error)) return 'not started';
  const status = await reloadCommunityStatus(generation, signal);
  if (status === 'GENERATING') return 'started';
  // "IDLE" can mean that the generation has not started, but also that it has already ended.
  return status === 'IDLE' ? 'unknown' : 'not started';
}

/**
 * Starts a generation, which costs the user money. Does not wait for the posts or comments, which
 * `CommunityJobWatcher` loads later. Rejects if the server may not have started the generation.
 */
export const startPostOrCommentGeneration = (
  generation: PostOrCommentGeneration,
  sendRequest: () => Promise<unknown>,
): Promise<void> =>
  requestGenerationOnce(generation, async () => {
    const signal = getSessionSignal();
    try {
      await sendRequest();
    } catch (error) {
      if (signal.aborted) throw error;
      const result = await checkFailedRequest(generation, error, signal);
      switch (result) {
        case 'started':
          break;
        case 'not started':
          throw error;
        case 'unknown':
          // The server may have generated the posts or comments even though the request failed.
          // If so, the watcher loads them and the new balance.
          watchCommunityJob(generation);
          throw error;
      }
    }
    if (signal.aborted) return;
    watchCommunityJob(generation);
    // The user has paid for the generation, so load the balance again.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  });

/** Requests new posts for a community's feed. The `settings` decide who writes the posts. */
export const startCommunityPostGeneration = (
  owner: CommunityOwnerIds,
  settings: CommunityAutoPostSettings,
): Promise<void> =>
  startPostOrCommentGeneration({ ...owner, target: 'feed' }, () =>
    generateCommunity(owner.botId, getCommunityGenerationMode(settings)),
  );
