import { isUnanswered, readFailure } from '@/core/api';
import { getSessionGeneration } from '@/core/events';
import { createId } from '@/platform/ids';
import { type GiftOrder, sendGift } from '../catalogue/giftApi';
import type { GiftCheckoutResult } from '../catalogue/records';

const PAUSE_MS = 1000;

type PlacedOrder =
  | { order: GiftCheckoutResult }
  /** A server in trouble, or behind a line that broke, may have carried it out all the same. */
  | { failure: unknown; mayBePaid: boolean };

async function send(order: GiftOrder): Promise<PlacedOrder> {
  try {
    const result = await sendGift(order);
    if (!result.orderId) throw new Error('The gift checkout gave no order id');
    return { order: result };
  } catch (failure) {
    return { failure, mayBePaid: isUnanswered(failure) || readFailure(failure).status >= 500 };
  }
}

/**
 * One order for one confirmation. When nobody answers, it is asked for once more by its own name,
 * for which the server sells only once.
 */
export async function placeOrder(order: Omit<GiftOrder, 'idempotencyKey'>): Promise<PlacedOrder> {
  const generation = getSessionGeneration();
  const named = { ...order, idempotencyKey: createId() };
  const first = await send(named);
  if ('order' in first || !isUnanswered(first.failure)) return first;
  await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  // Another account must not pay for it.
  if (generation !== getSessionGeneration()) return first;
  const second = await send(named);
  // Whatever is said against the second one, the first may have got through.
  return 'order' in second ? second : { ...second, mayBePaid: true };
}
