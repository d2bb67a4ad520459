import { atomStore, giftCartAtom } from '@/core/state';
import { setGiftQuantity } from './addGiftToCart';

/**
 * Observes the cart during a payment, so that `removeBoughtGifts` keeps the gifts that the user has
 * added in the meantime. Call `stop` when the payment has ended.
 */
export function watchCartDuringPayment(): { stop: () => void; removeBoughtGifts: () => void } {
  const getQuantity = (id: string) => atomStore.get(giftCartAtom).get(id) ?? 0;
  let boughtGifts = [...atomStore.get(giftCartAtom)];
  const stop = atomStore.sub(giftCartAtom, () => {
    // If the user removes a gift during the payment and adds it again, the added gift is not paid
    // for. So `removeBoughtGifts` removes only the lowest quantity during the payment.
    boughtGifts = boughtGifts.map(([id, quantity]) => [id, Math.min(quantity, getQuantity(id))]);
  });
  return {
    stop,
    removeBoughtGifts(): void {
      stop();
      boughtGifts.forEach(([id, quantity]) => setGiftQuantity(id, getQuantity(id) - quantity));
    },
  };
}
