import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getCidByChatId } from '@/core/state';
import { toast } from '@/platform/toast';
import {
  getAll,
  getChatMessages,
  isDatabaseInitialized,
  OfflineQueue,
  waitUntilOfflineQueueIsRestored,
} from '@/store';
import type { GiftCheckoutResult } from '../catalogue/records';
import { findOrderInReceivedGifts } from './findOrderInReceivedGifts';
import { queueGiftMessagesForChat } from './queueGiftMessagesForChat';
import { acquireGiftOrderLock, releaseGiftOrderLock } from './orderLocks';
import {
  deletePendingOrder,
  isTimestampBeforeOrder,
  type PendingGiftOrder,
  readPendingGiftOrders,
} from './pendingOrders';

/**
 * The max time that the server may take to carry out an order. If the gifts are still missing in
 * the role's cabinet after this time, the order has failed.
 */
const ORDER_TIMEOUT_MS = 60 * 60_000;

/**
 * Finds out whether the pending gift orders were paid, and posts the missing gifts to the chat.
 * Never rejects. If the check of an order fails, the next call repeats it.
 */
export async function recoverPendingGiftOrders(): Promise<void> {
  // Do nothing until the database is open, because only the database shows whether the gifts are
  // already in the chat.
  if (!isDatabaseInitialized()) return;
  try {
    const pendingOrders = await readPendingGiftOrders();
    await Promise.all(pendingOrders.map(recoverOrder));
  } catch (error) {
    logger.warning('The pending gift orders could not be read:', error);
  }
}

type PendingOrderState =
  /** The order is paid, but the chat has no messages about the gifts yet. */
  | { kind: 'undelivered'; result: GiftCheckoutResult }
  /** The messages about the gifts are in the offline queue, and not sent yet. */
  | { kind: 'unsent' }
  /** The gifts are in the chat. */
  | { kind: 'delivered' }
  /** The server may still be working on the order, so the app checks the order again later. */
  | { kind: 'open' }
  | { kind: 'neverPaid' };

/**
 * Posts the gifts of a pending order to the chat if they are paid for but missing there. Skips
 * locked orders, because their gifts are already being bought or posted. Never rejects.
 */
async function recoverOrder(order: PendingGiftOrder): Promise<void> {
  const hasLock = acquireGiftOrderLock(order.key);
  if (!hasLock) return;
  const signal = getSessionSignal();
  let isPassedToChat = false;
  try {
    const state = await getOrderState(order, signal);
    switch (state.kind) {
      case 'undelivered':
        queueGiftMessagesForChat(order, state.result);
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
  // If the gifts were passed to the chat, keep the lock, so that the next recovery does not pass
  // them again. Also keep the lock after a sign-out: it may already belong to the next session.
  if (!isPassedToChat && !signal.aborted) releaseGiftOrderLock(order.key);
}

async function getOrderState(
  order: PendingGiftOrder,
  signal: AbortSignal,
): Promise<PendingOrderState> {
  const result = await rejectIfAborted(signal, findOrderInReceivedGifts(order));
  if (!result) {
    const isTooOld = Date.now() - order.notedAt > ORDER_TIMEOUT_MS;
    return { kind: isTooOld ? 'neverPaid' : 'open' };
  }
  // After a browser crash, the gifts may be missing from the offline queue until it is restored.
  await rejectIfAborted(signal, waitUntilOfflineQueueIsRestored());
  // Search the offline queue first, then the chat. In the opposite order, a message that moves from
  // the queue to the chat in the meantime would be missed.
  if (OfflineQueue.getQueue().some((item) => containsOrderId(item, result.orderId))) {
    return { kind: 'unsent' };
  }
  const isDelivered = await rejectIfAborted(signal, areOrderedGiftsInChat(order, result.orderId));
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
async function areOrderedGiftsInChat(order: PendingGiftOrder, orderId: string): Promise<boolean> {
  const storedMessages = await getAll(
    'SELECT 1 FROM messages WHERE chat_id = ? AND instr(content, ?) > 0 LIMIT 1',
    [order.contactId, orderId],
  );
  // A sign-out deletes the messages on this device, so also search the messages on the server.
  return storedMessages.length > 0 || hasGiftMessageOnServer(order, orderId);
}

/**
 * Whether the chat's messages on the server contain the gifts of an order. Begins with the newest
 * message, and stops at messages that are older than the order.
 */
async function hasGiftMessageOnServer(order: PendingGiftOrder, orderId: string): Promise<boolean> {
  // Gifts can only be sent to a role whose conversation exists on the server. If its id is missing
  // here, this device has not fetched the id yet, so reject and let the next recovery try again.
  const cid = getCidByChatId(order.contactId);
  if (!cid) throw new Error('The id of the conversation of a gift order is unknown');
  let loadMoreKey: string | undefined;
  do {
    const page = await getChatMessages(cid, { loadMoreKey, limit: 100 }, WITHOUT_ERROR_TOASTS);
    if (page.messages.some((message) => containsOrderId(message, orderId))) return true;
    const oldestMessage = page.messages.at(-1);
    const hasReachedOrder =
      !oldestMessage || isTimestampBeforeOrder(oldestMessage.clientMessageTs, order);
    loadMoreKey = page.hasMore && !hasReachedOrder ? page.loadMoreKey : undefined;
  } while (loadMoreKey);
  return false;
}
