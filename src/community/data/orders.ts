import { atom } from 'jotai';
import { mayHaveHappened, QUIETLY, readFailure } from '@/core/api';
import { isInsufficientBalanceError, tellInsufficientBalance } from '@/core/balance';
import { getSessionSignal } from '@/core/events';
import { queryClient } from '@/core/query';
import { accountAtom, communityJobsAtom, store, watchCommunityJob } from '@/core/state';
import type { CommunityJob } from '@/model';
import { communityKeys, communityPrefix, getCommunity, type CommunityOwner } from '../api';
import { reloadBalance } from '../jobs/followJob';

/** A generation that is being asked for; once the server has accepted it, it is a job. */
export type Order = Omit<CommunityJob, 'startedAt'>;

/** Of all screens, because each order costs something. */
export const communityOrdersAtom = accountAtom<Order[]>([]);

/** All that is being generated or asked for, as far as this device knows. */
export const generationsAtom = atom((get): Order[] => [
  ...get(communityOrdersAtom),
  ...get(communityJobsAtom),
]);

export const isOf = (owner: CommunityOwner) => (order: Order) =>
  order.profileId === owner.profileId &&
  order.roleId === owner.roleId &&
  order.botId === owner.botId;

export const isBusy = (owner: CommunityOwner): boolean =>
  store.get(generationsAtom).some(isOf(owner));

/**
 * Looks whether the server generates all the same: somebody else has asked for it, or the answer
 * was lost on the way. Only then has this order succeeded.
 */
async function hasBegun(order: Order, failure: unknown, signal: AbortSignal): Promise<boolean> {
  const isLost = mayHaveHappened(failure);
  if (signal.aborted || (!isLost && readFailure(failure).status !== 409)) return false;
  const info = await getCommunity(order.botId, QUIETLY).catch(() => undefined);
  if (!info || signal.aborted) return false;
  queryClient.setQueryData(communityKeys.info(communityPrefix(order)), info);
  // By now it may even have ended, and its posts are there.
  const isWorthWatching = info.status === 'GENERATING' || info.status === 'IDLE';
  if (isLost && isWorthWatching) watchCommunityJob(order);
  return isLost && info.status === 'GENERATING';
}

/** Asks for a generation and has it watched; rejects with the reason why there is none. */
export async function placeOrder(
  order: Order,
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
  } catch (failure) {
    if (signal.aborted) throw failure;
    if (!isSilent && isInsufficientBalanceError(failure)) tellInsufficientBalance();
    if (!(await hasBegun(order, failure, signal))) throw failure;
  } finally {
    store.set(communityOrdersAtom, (orders) => orders.filter((other) => other !== order));
  }
}
