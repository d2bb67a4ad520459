import { getSessionSignal } from '@/core/events';
import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { forgetOrder, type NotedOrder } from './notedOrders';
import { toGiftParamsItems } from './toGiftParamsItems';

/** By the orders' keys. After a sign-out or a restart nobody sees to any. */
const inHand = new Map<string, AbortSignal>();

/** Answers false when somebody sees to the order already. */
export function takeInHand(key: string): boolean {
  if (inHand.get(key)?.aborted === false) return false;
  inHand.set(key, getSessionSignal());
  return true;
}

export const putBack = (key: string): void => void inHand.delete(key);

/** Gives paid gifts to their chat. The order stays in hand, so that no other look finds it. */
export function handOver(
  { key, contactId, message, gifts }: NotedOrder,
  { orderId, gifts: places }: GiftCheckoutResult,
): void {
  const handedOver: GiftParams = {
    contactId,
    orderId,
    message,
    items: toGiftParamsItems(gifts, places),
    onStored: () => void forgetOrder(key),
  };
  store.set(giftParamsAtom, handedOver);
}
