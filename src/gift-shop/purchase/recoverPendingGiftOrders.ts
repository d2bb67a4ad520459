import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getCidByChatId } from '@/core/state';
import { toast } from '@/platform/toast';
import { getAll, getChatMessages, isDatabaseInitialized, OfflineQueue } from '@/store';
import type { GiftCheckoutResult } from '../catalogue/records';
import { findOrderInCabinet } from './findOrderInCabinet';
import { passGiftsToChat } from './passGiftsToChat';
import { lockGiftOrder, unlockGiftOrder } from './orderLocks';
import {
  deletePendingOrder,
  isServerTimeBeforeOrder,
  type PendingGiftOrder,
  readPendingGiftOrders,
} from './pendingOrders';

/**
 * The max time that the server may take to carry out an order. If the gifts are still missing in
 * the role's cabinet after this time, the order has failed.
 */
const ORDER_TIMEOUT_MS = 60 * 60_000;

/**
 * Checks the pending orders, whose responses were lost because of the network or a restart. Posts
 * the gifts of paid orders to the chat, unless the gifts are already there. Never rejects. If the
 * check of an order fails, the next call repeats it.
 */
export async function recoverPendingGiftOrders(): Promise<void> {
  // Do nothing without the database, which shows whether the gifts are already in the chat.
  if (!isDatabaseInitialized()) return;
  try {
    const pendingOrders = await readPendingGiftOrders();
    const ordersToRecover = pendingOrders.filter(({ key }) => lockGiftOrder(key));
    await Promise.all(ordersToRecover.map(recoverOrder));
  } catch (error) {
    logger.warning('The pending gift orders could not be read:', error);
  }
}

type PendingOrderState =
  /** The order is paid, but its gifts are not in the chat. */
  | { kind: 'undelivered'; result: GiftCheckoutResult }
  /** The messages about the gifts are in the offline queue, and not sent yet. */
  | { kind: 'unsent' }
  /** The gifts are in the chat. */
  | { kind: 'delivered' }
  /** The server has not carried out the order, but may still do so. */
  | { kind: 'open' }
  | { kind: 'neverPaid' };

/** Checks a locked order. Unlocks it unless its gifts were passed to the chat. Never rejects. */
async function recoverOrder(order: PendingGiftOrder): Promise<void> {
  const signal = getSessionSignal();
  let isPassedToChat = false;
  try {
    const state = await getOrderState(order, signal);
    switch (state.kind) {
      case 'undelivered':
        passGiftsToChat(order, state.result);
        isPassedToChat = true;
        toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~'));
        void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
        break;
      case 'delivered':
      case 'neverPaid':
        await deletePendingOrder(order.key);
        break;
      case 'unsent':
      case 'open':
        // Keep the order, so that the next recovery checks it again.
        break;
    }
  } catch (error) {
    logger.warning('The recovery of a gift order has failed:', error);
  }
  // Keep the order locked while the chat stores the gifts. Otherwise, the next recovery would post
  // the gifts again.
  if (!isPassedToChat && !signal.aborted) unlockGiftOrder(order.key);
}

async function getOrderState(
  order: PendingGiftOrder,
  signal: AbortSignal,
): Promise<PendingOrderState> {
  const result = await rejectIfAborted(signal, findOrderInCabinet(order));
  if (!result) {
    const isTooOld = Date.now() - order.notedAt > ORDER_TIMEOUT_MS;
    return { kind: isTooOld ? 'neverPaid' : 'open' };
  }
  // Check the offline queue before the chat. If a message leaves the queue between the two checks,
  // the second check finds it in the chat.
  if (OfflineQueue.getQueue().some((item) => containsOrderId(item, result.orderId))) {
    return { kind: 'unsent' };
  }
  const isDelivered = await rejectIfAborted(signal, areGiftsInChat(order, result.orderId));
  return isDelivered ? { kind: 'delivered' } : { kind: 'undelivered', result };
}

/**
 * Whether a message belongs to an order. Searches the whole text, because the ids of orders are
 * long and unique, and do not appear in other messages.
 */
const containsOrderId = (value: unknown, orderId: string): boolean =>
  JSON.stringify(value).includes(orderId);

/**
 * Whether the gifts of an order are in the chat. Rejects if the messages on the server cannot be
 * fetched.
 */
async function areGiftsInChat(order: PendingGiftOrder, orderId: string): Promise<boolean> {
  const storedMessages = await getAll(
    'SELECT 1 FROM messages WHERE chat_id = ? AND instr(content, ?) > 0 LIMIT 1',
    [order.contactId, orderId],
  );
  // A sign-out deletes the messages from the device, so look for the gifts on the server as well.
  return storedMessages.length > 0 || hasGiftMessageOnServer(order, orderId);
}

/** Searches the chat's messages on the server, from the newest message back to the order. */
async function hasGiftMessageOnServer(order: PendingGiftOrder, orderId: string): Promise<boolean> {
  const cid = getCidByChatId(order.contactId);
  if (!cid) throw new Error('The chat of a gift order has no conversation');
  let loadMoreKey: string | undefined;
  do {
    const page = await getChatMessages(cid, { loadMoreKey, limit: 100 }, WITHOUT_ERROR_TOASTS);
    if (page.messages.some((message) => containsOrderId(message, orderId))) return true;
    const oldestMessage = page.messages.at(-1);
    const hasReachedOrder =
      !oldestMessage || isServerTimeBeforeOrder(oldestMessage.clientMessageTs, order);
    loadMoreKey = page.hasMore && !hasReachedOrder ? page.loadMoreKey : undefined;
  } while (loadMoreKey);
  return false;
}
