import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { durableStore } from '@/platform/durable-storage';
import { createId } from '@/platform/ids';
import { createQueue } from '@/platform/queue';
import type { PaidGift } from './toGiftParamsItems';

/**
 * An order whose gifts are not stored in the chat yet. It is stored on the device before it is sent,
 * so that paid gifts reach the chat even if the app ends before the response arrives.
 */
export interface PendingGiftOrder {
  /** The idempotency key of the order. */
  key: string;
  /** The user who pays for the order. */
  userId?: string;
  contactId: string;
  message: string;
  gifts: PaidGift[];
  notedAt: number;
}

const STORAGE_KEY = 'gift_orders';

/** Older orders are deleted: their role no longer exists, or their user has not signed in again. */
const MAX_AGE_MS = 90 * 24 * 60 * 60_000;

/** Runs changes one after another, because each one rewrites the whole list. */
const enqueue = createQueue();

async function readAllOrders(): Promise<PendingGiftOrder[]> {
  const orders = tryParse((await durableStore.get(STORAGE_KEY)) ?? '[]');
  if (!Array.isArray(orders)) return [];
  return (orders as PendingGiftOrder[]).filter(({ notedAt }) => Date.now() - notedAt < MAX_AGE_MS);
}

const updateOrders = (update: (orders: PendingGiftOrder[]) => PendingGiftOrder[]): Promise<void> =>
  enqueue(async () => {
    const orders = update(await readAllOrders());
    if (orders.length > 0) await durableStore.set(STORAGE_KEY, JSON.stringify(orders));
    else await durableStore.remove(STORAGE_KEY);
  });

/**
 * Reads the pending orders of the current user. They survive a crash and a sign-out. Rejects if the
 * storage cannot be read.
 */
export async function readPendingGiftOrders(): Promise<PendingGiftOrder[]> {
  const orders = await enqueue(readAllOrders);
  return orders.filter(({ userId }) => userId === getUserId());
}

/**
 * Creates an order of the current user with a new idempotency key. Call `storePendingOrder` to
 * store it.
 */
export const createPendingOrder = (
  order: Pick<PendingGiftOrder, 'contactId' | 'message' | 'gifts'>,
): PendingGiftOrder => ({ ...order, key: createId(), userId: getUserId(), notedAt: Date.now() });

/** Stores a pending order. Resolves when it is on the disk, and rejects if the disk is full. */
export const storePendingOrder = (order: PendingGiftOrder): Promise<void> =>
  updateOrders((orders) => [...orders, order]);

const deleteOrders = (shouldDelete: (order: PendingGiftOrder) => boolean): Promise<void> =>
  updateOrders((orders) => orders.filter((order) => !shouldDelete(order))).catch((error: unknown) =>
    logger.warning('Pending gift orders could not be deleted:', error),
  );

/**
 * Deletes a pending order. Never rejects: if that fails, the next recovery finds its gifts in the
 * chat.
 */
export const deletePendingOrder = (key: string): Promise<void> =>
  deleteOrders((order) => order.key === key);

/** Deletes all pending orders of a user whose account was deleted. Never rejects. */
export const deletePendingOrdersOfUser = (userId: string): Promise<void> =>
  deleteOrders((order) => order.userId === userId);
