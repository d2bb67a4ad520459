import { mayServerHaveProcessedRequest, waitWithTimeout } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { AbortedError, getSessionSignal } from '@/core/events';
import { atomStore, createAtomResetOnSignOut } from '@/core/state';
import type { GiftCheckoutItem, GiftCheckoutResult } from '../catalogue/records';
import { findOrderInReceivedGifts } from './findOrderInReceivedGifts';
import { getOrdersSkippedByRecovery } from './ordersSkippedByRecovery';
import { type GiftOrder, sendGift } from './sendGift';
import { deletePendingOrder, type PendingGiftOrder, storePendingOrder } from './pendingOrders';

const RETRY_DELAY_MS = 1000;

/**
 * The key of the last order whose result is unclear. When it changes, `useGiftOrderRecovery` checks
 * the pending orders.
 */
export const lastUnclearGiftOrderAtom = createAtomResetOnSignOut('');

export type GiftOrderOutcome =
  | { kind: 'paid'; result: GiftCheckoutResult }
  /** The order was rejected or never sent, so nothing was paid. */
  | { kind: 'failed'; error: unknown }
  /** The response was lost, so the server may have carried out the order. */
  | { kind: 'unclear'; error: unknown };

async function sendOrderOnce(order: GiftOrder): Promise<GiftOrderOutcome> {
  try {
    return { kind: 'paid', result: await sendGift(order) };
  } catch (error) {
    return { kind: mayServerHaveProcessedRequest(error) ? 'unclear' : 'failed', error };
  }
}

/**
 * Stores an order and sends it. If the result is unclear, sends the order again with the same
 * idempotency key, so that the user pays only once.
 */
async function storeAndSendOrder(
  pendingOrder: PendingGiftOrder,
  items: GiftCheckoutItem[],
): Promise<GiftOrderOutcome> {
  const signal = getSessionSignal();
  const { key, contactId, message } = pendingOrder;
  // Send the order even if it cannot be stored, for example because the disk is full. The stored
  // order is only needed if the response is lost or the app closes too early.
  await waitWithTimeout(storePendingOrder(pendingOrder)).catch((error: unknown) =>
    logger.warning('A pending gift order could not be stored:', error),
  );
  // After a sign-out, do not send the order, because the next user would pay for it.
  if (signal.aborted) return { kind: 'failed', error: new AbortedError() };
  const order = { contactId, items, message, idempotencyKey: key };
  const firstOutcome = await sendOrderOnce(order);
  if (firstOutcome.kind !== 'unclear') return firstOutcome;

  await new Promise((resolve) => setTimeout(resolve, RETRY_DELAY_MS));
  if (signal.aborted) return firstOutcome;
  const secondOutcome = await sendOrderOnce(order);
  if (secondOutcome.kind === 'paid') return secondOutcome;

  // The first request may have succeeded even if the server has rejected the second one. So check
  // whether the role has received the gifts.
  const unclear: GiftOrderOutcome = { kind: 'unclear', error: secondOutcome.error };
  if (signal.aborted) return unclear;
  const result = await findOrderInReceivedGifts(pendingOrder).catch(() => undefined);
  return result ? { kind: 'paid', result } : unclear;
}

/**
 * Buys gifts. After the payment, the caller must add the gifts to the chat. If it is unclear
 * whether the payment has succeeded, `recoverPendingGiftOrders` checks the order later. Never
 * rejects.
 */
export async function placeGiftOrder(
  pendingOrder: PendingGiftOrder,
  items: GiftCheckoutItem[],
): Promise<GiftOrderOutcome> {
  const { key } = pendingOrder;
  const session = getSessionSignal();
  const ordersSkippedByRecovery = getOrdersSkippedByRecovery();
  // Exclude the order from the recovery. A paid order stays excluded until the session ends,
  // because the caller adds its gifts to the chat.
  ordersSkippedByRecovery.add(key);

  const outcome = await storeAndSendOrder(pendingOrder, items);
  if (outcome.kind === 'failed') {
    // Limit the wait, because the browser's storage may hang, and the user cannot buy other gifts
    // until this function has ended.
    await waitWithTimeout(deletePendingOrder(key));
  }
  if (outcome.kind === 'unclear' && !session.aborted) {
    ordersSkippedByRecovery.delete(key);
    atomStore.set(lastUnclearGiftOrderAtom, key);
  }
  return outcome;
}
