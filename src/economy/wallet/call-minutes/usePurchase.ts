import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';
import { buyCallMinutes, toCallPayment } from './buyCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';
import { useConfirmedPurchase } from './useConfirmedPurchase';

/** From the button at the foot to the question, and from its answer to the minutes. */
export function usePurchase(product?: TrtcStoreProduct) {
  const purchase = useConfirmedPurchase(async () => {
    if (product) await buyCallMinutes(product);
  });
  const { ask } = purchase;

  const askForProduct = useCallback(() => {
    if (!product) return;
    sensorTrack.click('consume_shop_click', toCallPayment(product));
    ask();
  }, [product, ask]);

  return { ...purchase, ask: askForProduct };
}
