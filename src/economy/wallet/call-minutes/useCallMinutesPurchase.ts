import { useCallback } from 'react';
import { sensorTrack } from '@/core/analytics';
import { buyCallMinutes, getCallMinutesAnalyticsProperties } from './buyCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';
import { usePurchaseConfirmation } from './usePurchaseConfirmation';

/**
 * Controls the purchase of call minutes in the wallet. `ask` opens the confirmation for the package
 * on offer, and `confirm` buys this package.
 */
export function useCallMinutesPurchase(offeredProduct?: TrtcStoreProduct) {
  const { ask: askToBuy, ...confirmation } = usePurchaseConfirmation(buyCallMinutes);
  const ask = useCallback(() => {
    if (!offeredProduct) return;
    sensorTrack.click('consume_shop_click', getCallMinutesAnalyticsProperties(offeredProduct));
    askToBuy(offeredProduct);
  }, [askToBuy, offeredProduct]);
  return { ...confirmation, ask };
}
