import { giftCartAtom, store } from '@/core/state';
import { setGiftQuantity } from './addGiftToCart';

/**
 * Notes what is in the cart while it is being paid for. The user may put more into it meanwhile, or
 * fill another role's, and only what is still there of the old content is to go.
 */
export function followGiftCart(): { stop: () => void; takeOut: () => void } {
  const getQuantity = (id: string) => store.get(giftCartAtom).get(id) ?? 0;
  let old = [...store.get(giftCartAtom)];
  const stop = store.sub(giftCartAtom, () => {
    old = old.map(([id, quantity]) => [id, Math.min(quantity, getQuantity(id))]);
  });
  return {
    stop,
    takeOut: () => old.forEach(([id, quantity]) => setGiftQuantity(id, getQuantity(id) - quantity)),
  };
}
