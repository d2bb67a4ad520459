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
  // "IDLE" almost always means that the request has not reached the server. But if the request has
  // timed out after a minute, the generation may have ended in the meantime.
  return status === 'IDLE' ? 'unknown' : 'not started';
}

/**
 * Requests posts or comments from the AI, which costs the user money. Resolves when the server has
 * begun to write them, and rejects if it has not. `CommunityJobWatcher` then loads the result and
 * the new balance. Does nothing if the same generation is already running.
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
      // Watch the generation in case it has ended, so that its posts and the new balance appear.
      if (result === 'unknown') watchCommunityJob(generation);
      if (result !== 'started') throw error;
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
