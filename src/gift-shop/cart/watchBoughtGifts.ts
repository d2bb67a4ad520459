import { giftCartAtom, store } from '@/core/state';
import { setGiftQuantity } from './addGiftToCart';

/**
 * Remembers the content of the cart while it is being paid for, so that `removeBoughtGifts` can remove exactly
 * the bought gifts. During the payment, the user may add more gifts, or empty the cart and fill it
 * for another role. `stop` must be called before `removeBoughtGifts`.
 */
export function watchBoughtGifts(): { stop: () => void; removeBoughtGifts: () => void } {
  const getQuantity = (id: string) => store.get(giftCartAtom).get(id) ?? 0;
  let boughtGifts = [...store.get(giftCartAtom)];
  const stop = store.sub(giftCartAtom, () => {
    // Gifts that the user removes in the meantime are already gone, also if they are added again.
    boughtGifts = boughtGifts.map(([id, quantity]) => [id, Math.min(quantity, getQuantity(id))]);
  });
  return {
    stop,
    removeBoughtGifts: () =>
      boughtGifts.forEach(([id, quantity]) => setGiftQuantity(id, getQuantity(id) - quantity)),
  };
}
