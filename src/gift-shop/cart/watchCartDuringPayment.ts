import { atomStore, giftCartAtom } from '@/core/state';
import { setGiftQuantity } from './addGiftToCart';

/**
 * Observes the cart during a payment, so that exactly the bought gifts can be removed afterwards.
 * During the payment, the user may add more gifts, or empty the cart and fill it for another role.
 * Call `stop` before `removeBoughtGifts`.
 */
export function watchCartDuringPayment(): { stop: () => void; removeBoughtGifts: () => void } {
  const getQuantity = (id: string) => atomStore.get(giftCartAtom).get(id) ?? 0;
  let boughtGifts = [...atomStore.get(giftCartAtom)];
  const stop = atomStore.sub(giftCartAtom, () => {
    // The user may remove a bought gift during the payment and then add it again. The added gift is
    // not paid for, and must stay in the cart. So remember the lowest quantity during the payment,
    // and later remove only this quantity.
    boughtGifts = boughtGifts.map(([id, quantity]) => [id, Math.min(quantity, getQuantity(id))]);
  });
  return {
    stop,
    removeBoughtGifts: () =>
      boughtGifts.forEach(([id, quantity]) => setGiftQuantity(id, getQuantity(id) - quantity)),
  };
}
