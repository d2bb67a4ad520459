import { atom } from 'jotai';
import { getServerError, mayHaveSucceeded, WITHOUT_ERROR_TOASTS } from '@/core/api';
import { isInsufficientBalanceError, showInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { queryClient } from '@/core/query';
import { accountAtom, communityJobsAtom, store, watchCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import { communityKeys, getCommunity, getCommunityKeyPrefix, type CommunityOwner } from '../api';
import { reloadBalance } from '../jobs/checkJob';

/** A paid request to generate posts or comments. Becomes a job when the server accepts it. */
export type GenerationOrder = Omit<CommunityJob, 'startedAt'>;

/** The orders in flight. All screens share this list, so that no order is placed twice. */
export const communityOrdersAtom = accountAtom<GenerationOrder[]>([]);

/** All generations that this device knows of: the orders in flight and the running jobs. */
export const generationsAtom = atom((get): GenerationOrder[] => [
  ...get(communityOrdersAtom),
  ...get(communityJobsAtom),
]);

/** Returns a function that checks whether an order belongs to the given community. */
export const createOrderMatcher = (owner: CommunityOwner) => (order: GenerationOrder) =>
  order.profileId === owner.profileId &&
  order.roleId === owner.roleId &&
  order.botId === owner.botId;

/** Whether anything is being generated in the community, posts or comments. */
export const isGenerationRunning = (owner: CommunityOwner): boolean =>
  store.get(generationsAtom).some(createOrderMatcher(owner));

const HTTP_CONFLICT = 409;

/**
 * Resolves to whether the server has started the generation although the request failed, because
 * only the response was lost. After HTTP 409, also updates the community's status, so that the
 * screens show the other generation that is running.
 */
async function checkIfGenerationStarted(
  order: GenerationOrder,
  error: unknown,
  signal: AbortSignal,
): Promise<boolean> {
  const isResponseLost = mayHaveSucceeded(error);
  const isConflict = getServerError(error).status === HTTP_CONFLICT;
  if (signal.aborted || (!isResponseLost && !isConflict)) return false;

  const info = await getCommunity(order.botId, WITHOUT_ERROR_TOASTS).catch(() => undefined);
  if (!info || signal.aborted) return false;
  queryClient.setQueryData(communityKeys.info(getCommunityKeyPrefix(order)), info);
  if (!isResponseLost) return false;

  // The status "IDLE" may mean that the generation has already ended. The job watcher then loads
  // the new posts.
  if (info.status === 'GENERATING' || info.status === 'IDLE') watchCommunityJob(order);
  return info.status === 'GENERATING';
}

/**
 * Sends an order, and watches its job until the job ends. Rejects if the server does not start the
 * job. Shows a message if the balance is too low, unless `isSilent` is set.
 */
export async function placeGenerationOrder(
  order: GenerationOrder,
  send: () => Promise<unknown>,
  { isSilent = false } = {},
): Promise<void> {
  const signal = getSessionSignal();
  store.set(communityOrdersAtom, (orders) => [...orders, order]);
  try {
    await send();
    if (signal.aborted) return;
    watchCommunityJob(order);
    void reloadBalance();
  } catch (error) {
    if (signal.aborted) throw error;
    if (!isSilent && isInsufficientBalanceError(error)) showInsufficientBalance();
    const hasStarted = await checkIfGenerationStarted(order, error, signal);
    if (!hasStarted) throw error;
  } finally {
    store.set(communityOrdersAtom, (orders) => orders.filter((other) => other !== order));
  }
}
