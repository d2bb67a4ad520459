import { isUnanswered } from '@/core/api';
import { getSessionGeneration } from '@/core/events';
import { createId } from '@/platform/ids';
import { type GiftOrder, sendGift } from '../catalogue/giftApi';
import type { GiftCheckoutResult } from '../catalogue/records';

const PAUSE_MS = 1000;

/**
 * One order for one confirmation. When nobody answers, it may have been carried out all the same,
 * so it is asked for once more by its own name, for which the server sells only once.
 */
export async function placeOrder(
  order: Omit<GiftOrder, 'idempotencyKey'>,
): Promise<GiftCheckoutResult> {
  const generation = getSessionGeneration();
  const named = { ...order, idempotencyKey: createId() };
  const send = async () => {
    const result = await sendGift(named);
    if (!result.orderId) throw new Error('The gift checkout gave no order id');
    return result;
  };
  try {
    return await send();
  } catch (failure) {
    if (!isUnanswered(failure)) throw failure;
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    // Another account must not pay for it.
    if (generation !== getSessionGeneration()) throw failure;
    return send();
  }
}
