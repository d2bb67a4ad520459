import { mayHaveHappened, waitBriefly } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal } from '@/core/events';
import { accountAtom, store } from '@/core/state';
import { type GiftOrder, sendGift } from '../catalogue/giftApi';
import type { GiftCheckoutItem, GiftCheckoutResult } from '../catalogue/records';
import { findOrder } from './findOrder';
import { putBack, takeInHand } from './handOver';
import { forgetOrder, type NotedOrder, noteOrder } from './notedOrders';

const PAUSE_MS = 1000;

/** How many orders have had no clear end since the start. Each one is looked for again. */
export const unclearOrdersAtom = accountAtom(0);

type PlacedOrder =
  | { order: GiftCheckoutResult }
  /** Nobody has read an answer, so that the server may have carried it out all the same. */
  | { failure: unknown; mayBePaid: boolean };

async function send(order: GiftOrder): Promise<PlacedOrder> {
  try {
    return { order: await sendGift(order) };
  } catch (failure) {
    return { failure, mayBePaid: mayHaveHappened(failure) };
  }
}

/**
 * Asks once more by the order's own name when its end is unclear: the server sells only once for
 * it. After that, the role's cabinet tells.
 */
async function insist(noted: NotedOrder, items: GiftCheckoutItem[]): Promise<PlacedOrder> {
  const signal = getSessionSignal();
  const { key, contactId, message } = noted;
  // A full disk is no reason to sell nothing. A reload may then lose sight of the gifts.
  await waitBriefly(noteOrder(noted)).catch((error: unknown) =>
    logger.warning('A gift order finds no room:', error),
  );
  // Another account must not pay for it.
  if (signal.aborted) return { failure: new AbortedError(), mayBePaid: false };
  const order = { contactId, items, message, idempotencyKey: key };
  const first = await send(order);
  if ('order' in first || !first.mayBePaid) return first;
  await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  if (signal.aborted) return first;
  const second = await send(order);
  if ('order' in second) return second;
  // Whatever is said against the second one, the first may have got through.
  const found = signal.aborted ? undefined : await findOrder(noted).catch(() => undefined);
  return found ? { order: found } : { ...second, mayBePaid: true };
}

/** One order for one confirmation. It stays noted until its gifts are in the chat. */
export async function placeOrder(
  noted: NotedOrder,
  items: GiftCheckoutItem[],
): Promise<PlacedOrder> {
  const signal = getSessionSignal();
  takeInHand(noted.key);
  const placed = await insist(noted, items);
  if ('order' in placed) return placed;
  if (!placed.mayBePaid) await forgetOrder(noted.key);
  else if (!signal.aborted) {
    putBack(noted.key);
    store.set(unclearOrdersAtom, (count) => count + 1);
  }
  return placed;
}
