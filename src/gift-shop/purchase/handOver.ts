import { getSessionSignal } from '@/core/events';
import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { forgetOrder, type NotedOrder } from './notedOrders';
import { toGiftParamsItems } from './toGiftParamsItems';

/**
 * The idempotency keys of the orders that are being handled, each with the signal of its session. An
 * order of an ended session may be handled again.
 */
const lockedOrders = new Map<string, AbortSignal>();

/**
 * Locks an order, so that its gifts are not posted to the chat twice. Returns false if the order is
 * already locked.
 */
export function takeInHand(key: string): boolean {
  if (lockedOrders.get(key)?.aborted === false) return false;
  lockedOrders.set(key, getSessionSignal());
  return true;
}

export const putBack = (key: string): void => void lockedOrders.delete(key);

/**
 * Passes paid gifts to the chat, which deletes the pending order when their messages are stored. The
 * order stays locked until the session ends.
 */
export function handOver(
  { key, contactId, message, gifts }: NotedOrder,
  { orderId, gifts: cabinetEntries }: GiftCheckoutResult,
): void {
  const paidGifts: GiftParams = {
    contactId,
    orderId,
    message,
    items: toGiftParamsItems(gifts, cabinetEntries),
    onStored: () => void forgetOrder(key),
  };
  store.set(giftParamsAtom, paidGifts);
}
