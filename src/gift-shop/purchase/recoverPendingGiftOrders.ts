import { logger, runAllDespiteErrors } from '@/core/diagnostics';
import { getSessionSignal } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { toast } from '@/platform/toast';
import { isDatabaseInitialized } from '@/store';
import type { GiftCheckoutResult } from '../catalogue/records';
import { findGiftMessages } from './findGiftMessages';
import { findOrderInReceivedGifts } from './findOrderInReceivedGifts';
import { getOrdersSkippedByRecovery } from './ordersSkippedByRecovery';
import { deletePendingOrder, readPendingGiftOrders, type PendingGiftOrder } from './pendingOrders';
import { queueGiftMessagesForChat } from './queueGiftMessagesForChat';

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
  /** The order is paid, but there are no messages about the gifts yet. */
  | { kind: 'undelivered'; result: GiftCheckoutResult }
  /** The gifts are in the chat, or the order was never paid. */
  | { kind: 'settled' }
  /** The server may still be working on the order, or the messages are not sent yet. */
  | { kind: 'open' };

async function getOrderState(order: PendingGiftOrder): Promise<PendingOrderState> {
  const result = await findOrderInReceivedGifts(order);
  if (!result) {
    const isTooOld = Date.now() - order.notedAt > ORDER_TIMEOUT_MS;
    return { kind: isTooOld ? 'settled' : 'open' };
  }
  const location = await findGiftMessages(order, result.orderId);
  if (location === 'missing') return { kind: 'undelivered', result };
  return { kind: location === 'inChat' ? 'settled' : 'open' };
}

/** Never rejects. */
async function recoverOrder(order: PendingGiftOrder): Promise<void> {
  const session = getSessionSignal();
  const skippedOrders = getOrdersSkippedByRecovery();
  if (skippedOrders.has(order.key)) return;
  skippedOrders.add(order.key);
  try {
    const state = await getOrderState(order);
    if (session.aborted) return;
    if (state.kind === 'undelivered') {
      // From now on, the order is always skipped, even if one of these steps fails. Otherwise, its
      // gifts could be posted again.
      runAllDespiteErrors(
        [
          () => queueGiftMessagesForChat(order, state.result),
          () => void toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~')),
          () => void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] }),
        ],
        { module: 'giftShop', operation: 'recoverOrder' },
      );
      return;
    }
    if (state.kind === 'settled') await deletePendingOrder(order.key);
  } catch (error) {
    logger.warning('The recovery of a gift order has failed:', error);
  }
  skippedOrders.delete(order.key);
}
