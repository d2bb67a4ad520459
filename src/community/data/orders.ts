import { atom } from 'jotai';
import { getServerError, mayHaveSucceeded, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { queryClient, queryKeys } from '@/core/query';
import { accountAtom, communityJobsAtom, store, watchCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import {
  communityKeys,
  getCommunity,
  getCommunityKeyPrefix,
  type CommunityInfo,
  type CommunityOwner,
} from '../api';

/** A paid request to generate posts or comments. Becomes a job when the server accepts it. */
export type GenerationOrder = Omit<CommunityJob, 'startedAt'>;

/** The orders in flight. All screens share this list, so that no order is placed twice. */
const communityOrdersAtom = accountAtom<GenerationOrder[]>([]);

/**
 * All generations of posts and comments that this device knows of: the orders in flight and the
 * running jobs. Check this list before each paid request, so that nothing is generated twice.
 */
export const runningGenerationsAtom = atom((get): GenerationOrder[] => [
  ...get(communityOrdersAtom),
  ...get(communityJobsAtom),
]);

/**
 * The generations that may add posts to the feed. While there are any, the feed shows that posts
 * are being generated. Includes the jobs for comments, because after a restart the app cannot
 * distinguish them from jobs for posts.
 */
export const feedGenerationsAtom = atom((get): GenerationOrder[] => [
  ...get(communityOrdersAtom).filter(({ target }) => target === 'feed'),
  ...get(communityJobsAtom),
]);

/** Returns a function that checks whether an order belongs to the given community. */
export const createOrderMatcher = (owner: CommunityOwner) => (order: GenerationOrder) =>
  order.profileId === owner.profileId &&
  order.roleId === owner.roleId &&
  order.botId === owner.botId;

/** Whether anything is being generated in the community, posts or comments. */
export const isGenerationRunning = (owner: CommunityOwner): boolean =>
  store.get(runningGenerationsAtom).some(createOrderMatcher(owner));

const HTTP_CONFLICT = 409;

/**
 * Loads the community's info again, so that the screens show a running generation. Resolves to the
 * current status, or to undefined if the request fails or the user signs out.
 */
async function reloadCommunityStatus(
  order: GenerationOrder,
  signal: AbortSignal,
): Promise<CommunityInfo['status'] | undefined> {
  const info = await getCommunity(order.botId, WITHOUT_ERROR_TOASTS).catch(() => undefined);
  if (!info || signal.aborted) return undefined;
  queryClient.setQueryData(communityKeys.info(getCommunityKeyPrefix(order)), info);
  return info.status;
}

/**
 * Checks a failed order that the server may have accepted, because perhaps only the response was
 * lost. Resolves to true only if the server has certainly accepted the order.
 */
async function checkLostOrder(order: GenerationOrder, signal: AbortSignal): Promise<boolean> {
  const status = await reloadCommunityStatus(order, signal);
  // "IDLE" means that either the order never reached the server, or the generation has already
  // ended. Report a failure, but let the job watcher load the posts, which may be new.
  const mayHaveNewPosts = status === 'GENERATING' || status === 'IDLE';
  if (mayHaveNewPosts) watchCommunityJob(order);
  return status === 'GENERATING';
}

export interface GenerationOrderOptions {
  /** Whether to hide the message that the balance is too low. */
  hidesLowBalance?: boolean;
}

/**
 * Sends an order, and watches its job until the job ends. Rejects if the server does not start the
 * job. After a sign-out, the job is not watched.
 */
export async function placeGenerationOrder(
  order: GenerationOrder,
  send: () => Promise<unknown>,
  { hidesLowBalance = false }: GenerationOrderOptions = {},
): Promise<void> {
  const signal = getSessionSignal();
  store.set(communityOrdersAtom, (orders) => [...orders, order]);
  try {
    await send();
    if (signal.aborted) return;
    watchCommunityJob(order);
    // The order was paid, so load the balance again.
    void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
  } catch (error) {
    if (signal.aborted) throw error;
    if (!hidesLowBalance && isInsufficientBalanceError(error)) showInsufficientBalance();
    if (mayHaveSucceeded(error)) {
      const hasSucceeded = await checkLostOrder(order, signal);
      if (hasSucceeded) return;
    } else if (getServerError(error).status === HTTP_CONFLICT) {
      // Another generation is already running. Load its status, so that the screens show it.
      await reloadCommunityStatus(order, signal);
    }
    throw error;
  } finally {
    store.set(communityOrdersAtom, (orders) => orders.filter((other) => other !== order));
  }
}
