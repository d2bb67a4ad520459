import { useCallback, useState } from 'react';
import { atomStore, createTaskLock, useAtomValue } from '@/core/state';
import type { TrtcStoreProduct } from './storeProducts';

/** Prevents a second payment while a payment is in progress, even from another screen. */
const purchaseLock = createTaskLock();

/** Asks the user to confirm the purchase of a package of call minutes before running `buy`. */
export function usePurchaseConfirmation(buy: (product: TrtcStoreProduct) => Promise<void>) {
  const [isAsking, setIsAsking] = useState(false);
  const [product, setProduct] = useState<TrtcStoreProduct>();
  const isPurchasing = useAtomValue(purchaseLock.isRunningAtom);

  /** Opens the confirmation, unless a purchase is in progress. */
  const ask = useCallback((newProduct: TrtcStoreProduct) => {
    if (atomStore.get(purchaseLock.isRunningAtom)) return;
    setProduct(newProduct);
    setIsAsking(true);
  }, []);

  return {
    ask,
    isAsking,
    isPurchasing,
    /**
     * The package that the confirmation shows and `confirm` buys. It stays the same while the
     * confirmation is open, even if the packages on sale change.
     */
    product,
    /** Closes the confirmation and buys the package. Rejects only if `buy` rejects. */
    async confirm(): Promise<void> {
      setIsAsking(false);
      if (product) await purchaseLock.run(() => buy(product));
    },
    cancel: () => setIsAsking(false),
  };
}
