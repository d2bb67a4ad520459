import { getSessionSignal } from '@/core/events';
import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { deletePendingOrder, type PendingGiftOrder } from './pendingOrders';
import { toGiftParamsItems } from './toGiftParamsItems';

/**
 * The idempotency keys of locked orders, each with the signal of the session in which the order was
 * locked. After the end of that session, the order can be locked again.
 */
const lockedOrders = new Map<string, AbortSignal>();

/**
 * Locks an order, so that its gifts are posted to the chat only once. Returns false if the order is
 * already locked.
 */
export function lockGiftOrder(key: string): boolean {
  if (lockedOrders.get(key)?.aborted === false) return false;
  lockedOrders.set(key, getSessionSignal());
  return true;
}

export const unlockGiftOrder = (key: string): void => void lockedOrders.delete(key);

/**
 * Passes paid gifts to the chat. When the chat has stored the messages about the gifts, it deletes
 * the pending order. The order stays locked until the session ends.
 */
export function passGiftsToChat(
  { key, contactId, message, gifts }: PendingGiftOrder,
  { orderId, gifts: cabinetEntries }: GiftCheckoutResult,
): void {
  const paidGifts: GiftParams = {
    contactId,
    orderId,
    message,
    items: toGiftParamsItems(gifts, cabinetEntries),
    onStored: () => void deletePendingOrder(key),
  };
  store.set(giftParamsAtom, paidGifts);
}
