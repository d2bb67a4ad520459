import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { deletePendingOrder, type PendingGiftOrder } from './pendingOrders';
import { toGiftParamsItems } from './toGiftParamsItems';

/**
 * Passes paid gifts to the chat. The pending order is deleted when the chat has stored the messages
 * about the gifts. The order stays locked until the session ends.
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
