import { giftParamsAtom, store } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { deletePendingOrder, type PendingGiftOrder } from './pendingOrders';
import { splitIntoSingleGifts } from './splitIntoSingleGifts';

/**
 * Passes paid gifts to the chat. When the chat has stored the messages about the gifts, the pending
 * order is deleted. Until the session ends, the order stays locked, so that its gifts are not
 * posted again.
 */
export function passGiftsToChat(
  { key, contactId, message, gifts }: PendingGiftOrder,
  { orderId, gifts: cabinetEntries }: GiftCheckoutResult,
): void {
  const paidGifts: GiftParams = {
    contactId,
    orderId,
    message,
    items: splitIntoSingleGifts(gifts, cabinetEntries),
    onStored: () => void deletePendingOrder(key),
  };
  store.set(giftParamsAtom, paidGifts);
}
