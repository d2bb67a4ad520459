import { onlineManager } from '@tanstack/react-query';
import { getServerError, mayServerHaveProcessedRequest, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getSessionSignal, rejectIfAborted, throwIfAborted } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, watchCommunityJob } from '@/core/state';
import type { PostOrCommentGeneration } from '@/model';
import {
  generateCommunity,
  getCommunity,
  type CommunityAutoPostSettings,
  type CommunityInfo,
  type CommunityOwnerIds,
} from '../api';
import { communityInfoQuery } from './communityQueries';
import { getCommunityGenerationMode, hasNoPostsYet } from './generationSettings';
import { getRunningContentGenerations, requestedGenerationsAtom } from './runningGenerations';

const HTTP_CONFLICT = 409;

type GenerationRequestResult =
  | { kind: 'started' }
  | { kind: 'notStarted'; error: unknown }
  /** The request has failed, but the server may have generated the posts or comments anyway. */
  | { kind: 'unknown'; error: unknown };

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

/** Sends the request. If it fails, finds out whether the server has started the generation anyway. */
async function requestGeneration(
  owner: CommunityOwnerIds,
  sendRequest: () => Promise<unknown>,
  signal: AbortSignal,
): Promise<GenerationRequestResult> {
  try {
    await sendRequest();
    return { kind: 'started' };
  } catch (error) {
    throwIfAborted(signal);
    if (getServerError(error).status === HTTP_CONFLICT) {
      // Another generation is running. Load the status, so that the screens show that generation.
      await reloadCommunityStatus(owner, signal);
      return { kind: 'notStarted', error };
    }
    if (!mayServerHaveProcessedRequest(error)) return { kind: 'notStarted', error };

    const status = await reloadCommunityStatus(owner, signal);
    if (status === 'GENERATING') return { kind: 'started' };
    // "IDLE" can mean that the generation has not started, but also that it has already ended.
    if (status === 'IDLE') return { kind: 'unknown', error };
    // If the status could not be loaded, the generation may be running, so poll the status. There
    // are two exceptions:
    // - While the device is offline: the screens load the status again when it is back online.
    // - For the first posts: the app requests them again after each loaded status, so polls would
    //   repeat a failing request endlessly.
    const cachedInfo = queryClient.getQueryData(communityInfoQuery(owner).queryKey);
    const isFirstGeneration = cachedInfo !== undefined && hasNoPostsYet(cachedInfo);
    const mayBeRunning = !status && onlineManager.isOnline() && !isFirstGeneration;
    return { kind: mayBeRunning ? 'unknown' : 'notStarted', error };
  }
}

/**
 * Starts a generation, which costs the user money. Does nothing if the same generation is already
 * running. Does not wait for the posts or comments, which `CommunityJobWatcher` loads later.
 * Rejects if the server may not have started the generation.
 */
export async function startPostOrCommentGeneration(
  generation: PostOrCommentGeneration,
  sendRequest: () => Promise<unknown>,
): Promise<void> {
  const isRunning = getRunningContentGenerations(generation).some(
    ({ target, postId }) => target === generation.target && postId === generation.postId,
  );
  if (isRunning) return;

  const signal = getSessionSignal();
  atomStore.set(requestedGenerationsAtom, (requested) => [...requested, generation]);
  try {
    const request = requestGeneration(generation, sendRequest, signal);
    const result = await rejectIfAborted(signal, request);
    if (result.kind !== 'notStarted') watchCommunityJob(generation);
    if (result.kind !== 'started') throw result.error;
    // The user has paid for the generation, so load the balance again.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  } finally {
    atomStore.set(requestedGenerationsAtom, (requested) =>
      requested.filter((other) => other !== generation),
    );
  }
}

/** Requests new posts for a community's feed. The `settings` decide who writes the posts. */
export const startCommunityPostGeneration = (
  owner: CommunityOwnerIds,
  settings: CommunityAutoPostSettings,
): Promise<void> =>
  startPostOrCommentGeneration({ ...owner, target: 'feed' }, () =>
    generateCommunity(owner.botId, getCommunityGenerationMode(settings)),
  );
