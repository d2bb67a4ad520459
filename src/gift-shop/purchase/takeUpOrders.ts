import { QUIETLY } from '@/core/api';
import { logger } from '@/core/diagnostics';
import { getSessionSignal, rejectIfAborted } from '@/core/events';
import { i18n } from '@/core/i18n';
import { queryClient, queryKeys } from '@/core/query';
import { getCidByChatId } from '@/core/state';
import { toast } from '@/platform/toast';
import { getAll, getChatMessages, isDatabaseInitialized, OfflineQueue } from '@/store';
import { findOrder } from './findOrder';
import { handOver, putBack, takeInHand } from './handOver';
import { forgetOrder, type NotedOrder, readNotedOrders } from './notedOrders';

/** A busy server may still carry out what it was asked for some minutes ago. */
const PATIENCE_MS = 60 * 60_000;

/** Finds out what became of orders without an answer. What was paid goes to its chat, once. */
export async function takeUpOrders(): Promise<void> {
  // Only the messages tell whether a chat has its gifts.
  if (!isDatabaseInitialized()) return;
  try {
    const orders = (await readNotedOrders()).filter(({ key }) => takeInHand(key));
    await Promise.all(orders.map(takeUp));
  } catch (error) {
    logger.warning('Noted gift orders cannot be read:', error);
  }
}

async function takeUp(order: NotedOrder): Promise<void> {
  const signal = getSessionSignal();
  try {
    const found = await rejectIfAborted(signal, findOrder(order));
    const place =
      found && (await rejectIfAborted(signal, findMessages(order.contactId, found.orderId)));
    if (found && !place) {
      handOver(order, found);
      toast.success(i18n.t('❤️礼物已送出，可前往聊天页面查看~'));
      void queryClient.invalidateQueries({ queryKey: [queryKeys.assets] });
      return;
    }
    const isHopeless = !found && Date.now() - order.notedAt > PATIENCE_MS;
    if (place === 'chat' || isHopeless) await forgetOrder(order.key);
  } catch (error) {
    logger.warning('Nobody knows yet what became of a gift order:', error);
  }
  if (!signal.aborted) putBack(order.key);
}

/** Where the messages of an order are. What leaves the queue is in the chat by then. */
async function findMessages(
  chatId: string,
  orderId: string,
): Promise<'queue' | 'chat' | undefined> {
  const isNamedIn = (value: unknown) => JSON.stringify(value).includes(orderId);
  if (OfflineQueue.getQueue().some(isNamedIn)) return 'queue';
  const stored = await getAll(
    'SELECT 1 FROM messages WHERE chat_id = ? AND instr(content, ?) > 0 LIMIT 1',
    [chatId, orderId],
  );
  if (stored.length > 0) return 'chat';
  // After a sign-out only the server has them.
  const { messages } = await getChatMessages(getCidByChatId(chatId) ?? '', { limit: 100 }, QUIETLY);
  return messages.some(isNamedIn) ? 'chat' : undefined;
}
