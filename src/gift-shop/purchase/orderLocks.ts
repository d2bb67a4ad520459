import { getSessionSignal } from '@/core/events';

/*
 * A lock ensures that the gifts of an order are posted to the chat only once. An order is locked
 * when it is placed, and while a pending order is checked. After its gifts were passed to the chat,
 * an order stays locked until the session ends.
 */

/**
 * The locked orders, by idempotency key. Each value is the signal of the session that has locked
 * the order. A sign-out aborts the signal, which releases the lock.
 */
const signOutSignalByLockedOrderKey = new Map<string, AbortSignal>();

/**
 * Locks an order, so that it is not handled twice. Returns false if the order is already locked.
 */
export function acquireGiftOrderLock(key: string): boolean {
  if (signOutSignalByLockedOrderKey.get(key)?.aborted === false) return false;
  signOutSignalByLockedOrderKey.set(key, getSessionSignal());
  return true;
}

export const releaseGiftOrderLock = (key: string): void =>
  void signOutSignalByLockedOrderKey.delete(key);
