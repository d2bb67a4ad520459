import { sensorTrack } from '@/core/analytics';
import { giftCartAtom, store } from '@/core/state';
import { showGiftAddedToast, showGiftCartLimitToast, showGiftWeeklyLimitToast } from './giftToasts';

type GiftCart = ReadonlyMap<string, number>;

const MOST_UNITS = 100;

/** Everything in the cart, also gifts that the shop no longer has. */
export const countGifts = (cart: GiftCart): number =>
  [...cart.values()].reduce((sum, quantity) => sum + quantity, 0);

export const isGiftWeeklyLimitExceeded = (quantity: number, weeklyLimit?: number | null): boolean =>
  typeof weeklyLimit === 'number' && quantity > weeklyLimit;

/** A quantity of 0 takes the gift out. */
export function setGiftQuantity(id: string, quantity: number): void {
  store.set(giftCartAtom, (cart) => {
    const next = new Map(cart);
    if (quantity === 0) next.delete(id);
    else next.set(id, quantity);
    return next;
  });
}

export const emptyGiftCart = (): void => store.set(giftCartAtom, new Map());

interface AddOptions {
  weeklyLimit?: number;
  trackPageName?: string;
}

/** Changes how many of a gift are in the cart. The user reads why it is refused. */
export function addGiftToCart(
  id: string,
  change: number | ((current: number) => number) = 1,
  { weeklyLimit, trackPageName }: AddOptions = {},
): boolean {
  const cart = store.get(giftCartAtom);
  const current = cart.get(id) ?? 0;
  const quantity = typeof change === 'function' ? change(current) : current + change;
  const grows = quantity > current;
  if (quantity < 0) return false;
  // Fewer is always possible, also while there are more than the shop sells by now.
  if (grows && isGiftWeeklyLimitExceeded(quantity, weeklyLimit)) {
    showGiftWeeklyLimitToast();
    return false;
  }
  if (countGifts(cart) - current + quantity > MOST_UNITS) {
    showGiftCartLimitToast();
    return false;
  }
  setGiftQuantity(id, quantity);
  if (!grows) return true;

  if (typeof change === 'number') {
    sensorTrack.click('add_to_cart_click', {
      content_info: { id, type: 'GIFT' },
      ...(trackPageName && { event_info: { current_page_name: trackPageName } }),
    });
  }
  showGiftAddedToast();
  return true;
}
