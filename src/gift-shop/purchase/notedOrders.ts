import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { durableStore } from '@/platform/durable-storage';
import { createId } from '@/platform/ids';
import { createQueue } from '@/platform/queue';
import type { PaidGift } from './toGiftParamsItems';

/** An order whose gifts are not in their chat yet. It may have been paid, or never have arrived. */
export interface NotedOrder {
  /** Its idempotency key. */
  key: string;
  /** Who pays for it. */
  userId?: string;
  contactId: string;
  message: string;
  gifts: PaidGift[];
  notedAt: number;
}

const KEY = 'gift_orders';

/** Nobody has come back for it, or its role is gone. */
const OLD_MS = 90 * 24 * 60 * 60_000;

/** One after another, or the later one of two changes would undo the first. */
const queueWork = createQueue();

async function read(): Promise<NotedOrder[]> {
  const orders = tryParse((await durableStore.get(KEY)) ?? '[]');
  if (!Array.isArray(orders)) return [];
  return (orders as NotedOrder[]).filter(({ notedAt }) => Date.now() - notedAt < OLD_MS);
}

const change = (update: (orders: NotedOrder[]) => NotedOrder[]): Promise<void> =>
  queueWork(async () => {
    const orders = update(await read());
    await (orders.length > 0
      ? durableStore.set(KEY, JSON.stringify(orders))
      : durableStore.remove(KEY));
  });

/** Those of the signed-in user. They outlast a crash and a sign-out, as unsent messages do. */
export const readNotedOrders = async (): Promise<NotedOrder[]> =>
  (await queueWork(read)).filter(({ userId }) => userId === getUserId());

export const nameOrder = (
  order: Pick<NotedOrder, 'contactId' | 'message' | 'gifts'>,
): NotedOrder => ({ ...order, key: createId(), userId: getUserId(), notedAt: Date.now() });

/** Resolves when the order is on the disk. */
export const noteOrder = (order: NotedOrder): Promise<void> =>
  change((orders) => [...orders, order]);

const forget = (isForgotten: (order: NotedOrder) => boolean): Promise<void> =>
  change((orders) => orders.filter((order) => !isForgotten(order))).catch((error: unknown) =>
    logger.warning('A gift order stays noted:', error),
  );

/** One that stays all the same is looked for again, and found to be done. */
export const forgetOrder = (key: string): Promise<void> => forget((order) => order.key === key);

/** Nobody will come back for those of a deleted account. */
export const forgetOrdersOf = (userId: string): Promise<void> =>
  forget((order) => order.userId === userId);
