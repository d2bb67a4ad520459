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
import { passGiftsToChat, unlockOrder, lockOrder } from './passGiftsToChat';
import { deletePendingOrder, type PendingGiftOrder, readPendingGiftOrders } from './pendingOrders';

/** After this time, the server will no longer carry out an order that it has not carried out yet. */
const ORDER_TIMEOUT_MS = 60 * 60_000;

/**
 * Recovers pending orders, whose response was lost because of the network or a restart. Posts the
 * gifts of paid orders to the chat, unless they are already there. Never rejects: failed orders are
 * checked again by the next call.
 */
export async function recoverPendingGiftOrders(): Promise<void> {
  // The stored messages are needed to find out whether the gifts are already in the chat.
  if (!isDatabaseInitialized()) return;
  try {
    const pendingOrders = await readPendingGiftOrders();
    const ordersToRecover = pendingOrders.filter(({ key }) => lockOrder(key));
    await Promise.all(ordersToRecover.map(recoverOrder));
  } catch (error) {
    logger.warning('The pending gift orders could not be read:', error);
  }
}

type PendingOrderState =
  /** The order is paid, but its gifts are not in the chat. */
  | { kind: 'undelivered'; result: GiftCheckoutResult }
  /** The messages about the gifts wait in the offline queue. */
  | { kind: 'unsent' }
  /** The gifts are in the chat. */
  | { kind: 'delivered' }
  /** The server has not carried out the order, but may still do so. */
  | { kind: 'open' }
  | { kind: 'neverPaid' };

async function recoverOrder(order: PendingGiftOrder): Promise<void> {
  const signal = getSessionSignal();
  try {
    const state = await getOrderState(order, signal);
    if (state.kind === 'undelivered') {
      passGiftsToChat(order, state.result);
      toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~'));
      void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
      // Keep the order locked, so that the next recovery does not post the gifts again.
      return;
    }
    if (state.kind === 'delivered' || state.kind === 'neverPaid')
      await deletePendingOrder(order.key);
  } catch (error) {
    logger.warning('The state of a gift order is still unknown:', error);
  }
  if (!signal.aborted) unlockOrder(order.key);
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
  // Check the queue first: messages that leave it in the meantime are in the chat by then.
  if (OfflineQueue.getQueue().some((item) => mentionsOrder(item, result.orderId))) {
    return { kind: 'unsent' };
  }
  const isDelivered = await rejectIfAborted(
    signal,
    areGiftsInChat(order.contactId, result.orderId),
  );
  return isDelivered ? { kind: 'delivered' } : { kind: 'undelivered', result };
}

const mentionsOrder = (value: unknown, orderId: string): boolean =>
  JSON.stringify(value).includes(orderId);

async function areGiftsInChat(chatId: string, orderId: string): Promise<boolean> {
  const storedMessages = await getAll(
    'SELECT 1 FROM messages WHERE chat_id = ? AND instr(content, ?) > 0 LIMIT 1',
    [chatId, orderId],
  );
  if (storedMessages.length > 0) return true;
  // A sign-out deletes the messages from the device, so ask the server, too.
  const { messages } = await getChatMessages(
    getCidByChatId(chatId) ?? '',
    { limit: 100 },
    WITHOUT_ERROR_TOASTS,
  );
  return messages.some((message) => mentionsOrder(message, orderId));
}
