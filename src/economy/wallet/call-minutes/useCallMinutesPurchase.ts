import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';
import { buyCallMinutes, getCallMinutesAnalyticsProperties } from './buyCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';
import { usePurchaseConfirmation } from './usePurchaseConfirmation';

/** Controls the purchase of call minutes in the wallet, including the confirmation. */
export function useCallMinutesPurchase(product?: TrtcStoreProduct) {
  const purchase = usePurchaseConfirmation(async () => {
    if (product) await buyCallMinutes(product);
  });
  const { ask } = purchase;

  const askForProduct = useCallback(() => {
    if (!product) return;
    sensorTrack.click('consume_shop_click', getCallMinutesAnalyticsProperties(product));
    ask();
  }, [product, ask]);

  return { ...purchase, ask: askForProduct };
}
