import { getSessionSignal } from '@/core/events';
import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { deletePendingOrder, type PendingGiftOrder } from './pendingOrders';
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
export function lockOrder(key: string): boolean {
  if (lockedOrders.get(key)?.aborted === false) return false;
  lockedOrders.set(key, getSessionSignal());
  return true;
}

export const unlockOrder = (key: string): void => void lockedOrders.delete(key);

/**
 * Passes paid gifts to the chat, which deletes the pending order when their messages are stored. The
 * order stays locked until the session ends.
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
