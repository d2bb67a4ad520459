import { getServerError, mayServerHaveProcessedRequest, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { atomStore, watchCommunityJob } from '@/core/state';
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
import {
  postOrCommentRequestsInProgressAtom,
  type PostOrCommentGeneration,
} from './runningGenerations';

const HTTP_CONFLICT = 409;

/**
 * Loads the community's record from the server again, and resolves to the `status` in this record,
 * for example "GENERATING" while posts are being written. Resolves to undefined if the request
 * fails or the user signs out.
 */
async function reloadPostGenerationStatus(
  order: PostOrCommentGeneration,
  signal: AbortSignal,
): Promise<CommunityInfo['status'] | undefined> {
  const info = await getCommunity(order.botId, WITHOUT_ERROR_TOASTS).catch(() => undefined);
  if (!info || signal.aborted) return undefined;
  queryClient.setQueryData(communityQueryKeys.info(getCommunityQueryKeyPrefix(order)), info);
  return info.status;
}

/**
 * Handles an order that failed without a response from the server. Perhaps only the response was
 * lost, so asks the server for its status. Resolves to whether the server is working on the order.
 */
async function checkIfServerStartedPostGeneration(
  order: PostOrCommentGeneration,
  signal: AbortSignal,
): Promise<boolean> {
  const status = await reloadPostGenerationStatus(order, signal);
  // "IDLE" means that the server never got the order, or that the job has already ended. Watch the
  // job in both cases, to load new posts or comments if there are any.
  if (status === 'GENERATING' || status === 'IDLE') watchCommunityJob(order);
  return status === 'GENERATING';
}

interface PostOrCommentGenerationOptions {
  /** If true, the user sees no message when the balance is too low. */
  hidesLowBalance?: boolean;
}

/**
 * Sends a request to generate posts or comments, and then watches the server's job until the job
 * ends. Rejects if the server does not start the job.
 */
export async function startPostOrCommentGeneration(
  order: PostOrCommentGeneration,
  send: () => Promise<unknown>,
  { hidesLowBalance = false }: PostOrCommentGenerationOptions = {},
): Promise<void> {
  const signal = getSessionSignal();
  atomStore.set(postOrCommentRequestsInProgressAtom, (orders) => [...orders, order]);
  try {
    await send();
    if (signal.aborted) return;
    watchCommunityJob(order);
    // The order was paid, so load the balance again.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  } catch (error) {
    if (signal.aborted) throw error;
    if (!hidesLowBalance && isInsufficientBalanceError(error)) showInsufficientBalance();
    if (mayServerHaveProcessedRequest(error)) {
      const isJobRunning = await checkIfServerStartedPostGeneration(order, signal);
      if (isJobRunning) return;
    } else if (getServerError(error).status === HTTP_CONFLICT) {
      // Another generation is already running. Load its status, so that the screens show it.
      await reloadPostGenerationStatus(order, signal);
    }
    throw error;
  } finally {
    atomStore.set(postOrCommentRequestsInProgressAtom, (orders) =>
      orders.filter((other) => other !== order),
    );
  }
}

/** Orders new posts for a community's feed. Rejects if the server does not start to write them. */
export const startCommunityPostGeneration = (
  owner: CommunityOwnerIds,
  settings: CommunityAutoPostSettings,
  options?: PostOrCommentGenerationOptions,
): Promise<void> =>
  startPostOrCommentGeneration(
    { ...owner, target: 'feed' },
    () => generateCommunity(owner.botId, getCommunityGenerationMode(settings)),
    options,
  );
