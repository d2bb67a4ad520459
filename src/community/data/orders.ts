import { getServerError, mayServerHaveProcessedRequest, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, watchCommunityJob } from '@/core/state';
import type { PostOrCommentGeneration } from '@/model';
import {
  communityQueryKeys,
  generateCommunity,
  getCommunity,
  getCommunityQueryKeyPrefix,
  type CommunityAutoPostSettings,
  type CommunityInfo,
  type CommunityOwnerIds,
} from '../api';
import { getCommunityGenerationMode } from './generationSettings';
import { requestedContentGenerationsAtom } from './runningGenerations';

const HTTP_CONFLICT = 409;

/**
 * Loads the community's record from the server again, so that the screens show its current state.
 * Resolves to the `status` in this record, for example "GENERATING" while posts are being written.
 * Resolves to undefined if the request fails or the user signs out.
 */
async function reloadCommunityStatus(
  owner: CommunityOwnerIds,
  signal: AbortSignal,
): Promise<CommunityInfo['status'] | undefined> {
  const info = await getCommunity(owner.botId, WITHOUT_ERROR_TOASTS).catch(() => undefined);
  if (!info || signal.aborted) return undefined;
  queryClient.setQueryData(communityQueryKeys.info(getCommunityQueryKeyPrefix(owner)), info);
  return info.status;
}

/**
 * Sends the request for a generation. Resolves when the server has started the generation, even if
 * the response was lost. Otherwise, rejects.
 */
async function requestPostOrCommentGeneration(
  generation: PostOrCommentGeneration,
  sendRequest: () => Promise<unknown>,
  signal: AbortSignal,
): Promise<void> {
  try {
    await sendRequest();
  } catch (error) {
    if (signal.aborted) throw error;
    if (mayServerHaveProcessedRequest(error)) {
      const status = await reloadCommunityStatus(generation, signal);
      if (status === 'GENERATING') return;
      // "IDLE" almost always means that the request has not reached the server, so throw the error
      // below. But after a long timeout, the generation may have started and already ended. Watch
      // the job in case this has happened, so that the new posts or comments are loaded.
      if (status === 'IDLE') watchCommunityJob(generation);
    } else if (getServerError(error).status === HTTP_CONFLICT) {
      // Another generation is already running. Load its status, so that the screens show it.
      await reloadCommunityStatus(generation, signal);
    }
    throw error;
  }
}

interface GenerationRequestOptions {
  /** If true, the user sees no message when the balance is too low. */
  hidesLowBalance?: boolean;
}

/**
 * Requests posts or comments from the AI, and then watches the server's work until it ends. Rejects
 * if the server does not start the work.
 *
 * The generation counts as running (`getRunningContentGenerations`) as soon as this function is called.
 */
export async function startPostOrCommentGeneration(
  generation: PostOrCommentGeneration,
  sendRequest: () => Promise<unknown>,
  { hidesLowBalance = false }: GenerationRequestOptions = {},
): Promise<void> {
  const signal = getSessionSignal();
  atomStore.set(requestedContentGenerationsAtom, (generations) => [...generations, generation]);
  try {
    await requestPostOrCommentGeneration(generation, sendRequest, signal);
    if (signal.aborted) return;
    watchCommunityJob(generation);
    // The user has paid for the generation, so load the balance again.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  } catch (error) {
    const isBalanceTooLow = !signal.aborted && isInsufficientBalanceError(error);
    if (isBalanceTooLow && !hidesLowBalance) showInsufficientBalance();
    throw error;
  } finally {
    atomStore.set(requestedContentGenerationsAtom, (generations) =>
      generations.filter((other) => other !== generation),
    );
  }
}

/**
 * Requests new posts for a community's feed from the AI, and starts to poll the server until the
 * posts are written. Rejects if the server does not start the work. The `settings` decide who
 * writes the posts.
 */
export const startCommunityPostGeneration = (
  owner: CommunityOwnerIds,
  settings: CommunityAutoPostSettings,
  options?: GenerationRequestOptions,
): Promise<void> =>
  startPostOrCommentGeneration(
    { ...owner, target: 'feed' },
    () => generateCommunity(owner.botId, getCommunityGenerationMode(settings)),
    options,
  );
