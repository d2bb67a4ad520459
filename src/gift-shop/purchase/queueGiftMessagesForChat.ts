import { atomStore, giftParamsAtom } from '@/core/state';
import type { GiftParams } from '@/model';
import type { GiftCheckoutResult } from '../catalogue/records';
import { deletePendingOrder, type PendingGiftOrder } from './pendingOrders';
import { splitIntoSingleGifts } from './splitIntoSingleGifts';

/** Passes paid gifts to the chat, and deletes the pending order when the chat has stored them. */
export function queueGiftMessagesForChat(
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
  atomStore.set(giftParamsAtom, paidGifts);
}
