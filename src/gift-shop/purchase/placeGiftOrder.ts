import { mayHaveSucceeded, waitWithTimeout } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal } from '@/core/events';
import { accountAtom, store } from '@/core/state';
import { type GiftOrder, sendGift } from '../catalogue/giftApi';
import type { GiftCheckoutItem, GiftCheckoutResult } from '../catalogue/records';
import { findOrderInCabinet } from './findOrderInCabinet';
import { unlockOrder, lockOrder } from './passGiftsToChat';
import { deletePendingOrder, type PendingGiftOrder, storePendingOrder } from './pendingOrders';

const RETRY_DELAY_MS = 1000;

/**
 * Counts the orders with an unclear result since the start of the app. Each change makes
 * `useOrderRecovery` look for pending orders.
 */
export const unclearOrderCountAtom = accountAtom(0);

type GiftOrderOutcome =
  | { kind: 'paid'; result: GiftCheckoutResult }
  /** The order was rejected or never sent, so nothing was paid. */
  | { kind: 'failed'; error: unknown }
  /** The response was lost, so the server may have carried out the order. */
  | { kind: 'unclear'; error: unknown };

async function sendOnce(order: GiftOrder): Promise<GiftOrderOutcome> {
  try {
    return { kind: 'paid', result: await sendGift(order) };
  } catch (error) {
    return { kind: mayHaveSucceeded(error) ? 'unclear' : 'failed', error };
  }
}

/**
 * Stores an order and sends it. If the result is unclear, sends it once more with the same
 * idempotency key, for which the server sells only once. If it is still unclear, looks for the gifts
 * in the role's cabinet.
 */
async function storeAndSend(
  pendingOrder: PendingGiftOrder,
  items: GiftCheckoutItem[],
): Promise<GiftOrderOutcome> {
  const signal = getSessionSignal();
  const { key, contactId, message } = pendingOrder;
  // Send the order even if it cannot be stored, for example because the disk is full. Its gifts are
  // then missing in the chat only if the app ends before the response arrives.
  await waitWithTimeout(storePendingOrder(pendingOrder)).catch((error: unknown) =>
    logger.warning('A pending gift order could not be stored:', error),
  );
  // After a sign-out, the next user would pay for the order.
  if (signal.aborted) return { kind: 'failed', error: new AbortedError() };
  const order = { contactId, items, message, idempotencyKey: key };
  const first = await sendOnce(order);
  if (first.kind !== 'unclear') return first;

  await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
  if (signal.aborted) return first;
  const second = await sendOnce(order);
  if (second.kind === 'paid') return second;

  // Even if the server has rejected the second request, the first one may have succeeded.
  const unclear: GiftOrderOutcome = { kind: 'unclear', error: second.error };
  if (signal.aborted) return unclear;
  const result = await findOrderInCabinet(pendingOrder).catch(() => undefined);
  return result ? { kind: 'paid', result } : unclear;
}

/**
 * Places an order. Never rejects. A paid order stays locked and stored until its gifts are in the
 * chat. An unclear order stays stored, so that `recoverPendingOrders` can check it.
 */
export async function placeGiftOrder(
  pendingOrder: PendingGiftOrder,
  items: GiftCheckoutItem[],
): Promise<GiftOrderOutcome> {
  const signal = getSessionSignal();
  lockOrder(pendingOrder.key);
  const outcome = await storeAndSend(pendingOrder, items);
  if (outcome.kind === 'failed') await deletePendingOrder(pendingOrder.key);
  if (outcome.kind === 'unclear' && !signal.aborted) {
    unlockOrder(pendingOrder.key);
    store.set(unclearOrderCountAtom, (count) => count + 1);
  }
  return outcome;
}
