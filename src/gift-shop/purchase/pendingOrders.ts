import { tryParse } from '@/core/app';
import { logger } from '@/core/diagnostics';
import { getUserId } from '@/core/profile';
import { durableStore } from '@/platform/durable-storage';
import { createId } from '@/platform/ids';
import { createTaskQueue } from '@/platform/queue';
import type { OrderedGift } from './splitIntoSingleGifts';

/**
 * An order whose gifts are not yet stored in the chat. The order is stored on the device before it
 * is sent to the server. Paid gifts therefore reach the chat even if the app ends before the
 * response arrives.
 */
export interface PendingGiftOrder {
  /** The idempotency key of the order. Repeated requests with the same key cost money only once. */
  key: string;
  /** The user who pays for the order. */
  userId?: string;
  contactId: string;
  message: string;
  gifts: OrderedGift[];
  /** When the order was placed, according to the device's clock. */
  notedAt: number;
}

/**
 * The maximum difference that the app expects between the clocks of the device and the server. If
 * the real difference is larger, the search for an order on the server may stop too early.
 */
const MAX_CLOCK_DIFFERENCE_MS = 24 * 60 * 60_000;

/** Ignores differences of less than a day, because the device's clock may be wrong. */
export const isMoreThanADayBeforeOrder = (
  serverTimestamp: number,
  { notedAt }: PendingGiftOrder,
): boolean => serverTimestamp < notedAt - MAX_CLOCK_DIFFERENCE_MS;

const STORAGE_KEY = 'gift_orders';

/**
 * The age at which pending orders are deleted. An order only stays pending for so long if its role
 * no longer exists, or if its user has not signed in again.
 */
const MAX_ORDER_AGE_MS = 90 * 24 * 60 * 60_000;

/**
 * Runs changes to the stored list one after another, because each change rewrites the whole list.
 */
const enqueue = createTaskQueue();

const isPendingOrder = (value: unknown): value is PendingGiftOrder =>
  typeof value === 'object' && value !== null && 'key' in value && 'notedAt' in value;

async function readAllOrders(): Promise<PendingGiftOrder[]> {
  const orders = tryParse((await durableStore.get(STORAGE_KEY)) ?? '[]');
  if (!Array.isArray(orders)) {
    // The orders in the corrupt list are lost, because the next change overwrites the list. Record
    // this in the log.
    logger.warning('The stored list of pending gift orders is damaged');
    return [];
  }
  return orders
    .filter(isPendingOrder)
    .filter(({ notedAt }) => Date.now() - notedAt < MAX_ORDER_AGE_MS);
}

const updateOrders = (update: (orders: PendingGiftOrder[]) => PendingGiftOrder[]): Promise<void> =>
  enqueue(async () => {
    const orders = update(await readAllOrders());
    if (orders.length > 0) await durableStore.set(STORAGE_KEY, JSON.stringify(orders));
    else await durableStore.remove(STORAGE_KEY);
  });

/**
 * Reads the pending orders of the current user. The orders are kept after a crash and after a
 * sign-out. Rejects if the storage cannot be read.
 */
export async function readPendingGiftOrders(): Promise<PendingGiftOrder[]> {
  const orders = await enqueue(readAllOrders);
  return orders.filter(({ userId }) => userId === getUserId());
}

/** Creates an order for the current user with a new idempotency key. Does not store the order. */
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
 * Deletes a pending order. Never rejects: if the deletion fails, a later recovery of pending orders
 * checks the order again, and deletes it.
 */
export const deletePendingOrder = (key: string): Promise<void> =>
  deleteOrders((order) => order.key === key);

/** Deletes all pending orders of a user whose account was deleted. Never rejects. */
export const deletePendingOrdersOfUser = (userId: string): Promise<void> =>
  deleteOrders((order) => order.userId === userId);
