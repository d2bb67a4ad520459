import { WITHOUT_ERROR_TOASTS } from '@/core/api';
import { getCidByChatId } from '@/core/state';
import { getAll, getChatMessages, OfflineQueue, waitUntilOfflineQueueIsRestored } from '@/store';
import { isMoreThanADayBeforeOrder, type PendingGiftOrder } from './pendingOrders';

/**
 * Whether a message belongs to an order. Searches the whole text, because the ids of orders are
 * long and unique, and do not appear in other messages.
 */
const containsOrderId = (value: unknown, orderId: string): boolean =>
  JSON.stringify(value).includes(orderId);

/**
 * Finds out where the messages about the gifts of a paid order are: not sent yet, in the chat, or
 * nowhere. Rejects if the messages on the server cannot be fetched.
 */
export async function findGiftMessages(
  order: PendingGiftOrder,
  orderId: string,
): Promise<'unsent' | 'inChat' | 'missing'> {
  // After a browser crash, the gifts may be missing from the offline queue until it is restored.
  await waitUntilOfflineQueueIsRestored();
  // Search the offline queue first, then the chat. In the opposite order, a message that moves from
  // the queue to the chat in the meantime would be missed.
  if (OfflineQueue.getQueue().some((item) => containsOrderId(item, orderId))) return 'unsent';
  const storedMessages = await getAll(
    'SELECT 1 FROM messages WHERE chat_id = ? AND instr(content, ?) > 0 LIMIT 1',
    [order.contactId, orderId],
  );
  if (storedMessages.length > 0) return 'inChat';
  // A sign-out deletes the messages on this device, so also search the messages on the server.
  const isOnServer = await hasGiftMessageOnServer(order, orderId);
  return isOnServer ? 'inChat' : 'missing';
}

/**
 * Searches the chat's messages on the server, newest first. Stops at messages that are more than a
 * day older than the order.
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
      !oldestMessage || isMoreThanADayBeforeOrder(oldestMessage.clientMessageTs, order);
    loadMoreKey = page.hasMore && !hasReachedOrder ? page.loadMoreKey : undefined;
  } while (loadMoreKey);
  return false;
}
