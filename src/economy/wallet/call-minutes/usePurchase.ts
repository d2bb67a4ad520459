import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';
import { buyCallMinutes, describePurchase } from './buyCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';
import { useConfirmedPurchase } from './useConfirmedPurchase';

/** Sells a package of call minutes in the wallet, after a confirmation. */
export function usePurchase(product?: TrtcStoreProduct) {
  const purchase = useConfirmedPurchase(async () => {
    if (product) await buyCallMinutes(product);
  });
  const { ask } = purchase;

  const askForProduct = useCallback(() => {
    if (!product) return;
    sensorTrack.click('consume_shop_click', describePurchase(product));
    ask();
  }, [product, ask]);

  return { ...purchase, ask: askForProduct };
}
