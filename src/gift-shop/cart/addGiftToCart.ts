import { sensorTrack } from '@/core/analytics';
import { atomStore, giftCartAtom } from '@/core/state';
import { showGiftAddedToast, showGiftCartLimitToast, showGiftWeeklyLimitToast } from './giftToasts';

type GiftCart = ReadonlyMap<string, number>;

const MAX_CART_QUANTITY = 100;

/** Counts all units in the cart, including gifts that the shop no longer sells. */
export const getTotalCartQuantity = (cart: GiftCart): number =>
  [...cart.values()].reduce((sum, quantity) => sum + quantity, 0);

export const isGiftWeeklyLimitExceeded = (quantity: number, weeklyLimit?: number | null): boolean =>
  typeof weeklyLimit === 'number' && quantity > weeklyLimit;

/** Sets how many units of a gift are in the cart. A quantity of 0 removes the gift. */
export function setGiftQuantity(id: string, quantity: number): void {
  atomStore.set(giftCartAtom, (cart) => {
    const next = new Map(cart);
    if (quantity === 0) next.delete(id);
    else next.set(id, quantity);
    return next;
  });
}

export const clearGiftCart = (): void => atomStore.set(giftCartAtom, new Map());

interface AddToCartOptions {
  weeklyLimit?: number;
  trackPageName?: string;
}

/**
 * Changes how many units of a gift are in the cart. If `change` is a number, adds it to the
 * quantity. Returns whether the change was allowed, and shows a toast if it exceeds a limit.
 */
export function addGiftToCart(
  id: string,
  change: number | ((current: number) => number) = 1,
  { weeklyLimit, trackPageName }: AddToCartOptions = {},
): boolean {
  const cart = atomStore.get(giftCartAtom);
  const current = cart.get(id) ?? 0;
  const quantity = typeof change === 'function' ? change(current) : current + change;
  const isIncrease = quantity > current;
  if (quantity < 0) return false;
  // Always allow decreases, because the cart may exceed a limit that was lowered in the meantime.
  if (isIncrease && isGiftWeeklyLimitExceeded(quantity, weeklyLimit)) {
    showGiftWeeklyLimitToast();
    return false;
  }
  if (getTotalCartQuantity(cart) - current + quantity > MAX_CART_QUANTITY) {
    showGiftCartLimitToast();
    return false;
  }
  setGiftQuantity(id, quantity);
  if (!isIncrease) return true;

  // Only report additions from the shop, which pass a number. The quantity buttons of the cart pass
  // a function, and report their own events.
  if (typeof change === 'number') {
    sensorTrack.click('add_to_cart_click', {
      content_info: { id, type: 'GIFT' },
      event_info: trackPageName ? { current_page_name: trackPageName } : undefined,
    });
  }
  showGiftAddedToast();
  return true;
}
