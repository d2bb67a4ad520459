import { sensorTrack } from '@/core/analytics';
import { buyCallMinutes, getCallMinutesAnalyticsProperties } from './buyCallMinutes';
import type { TrtcStoreProduct } from './storeProducts';
import { usePurchaseConfirmation } from './usePurchaseConfirmation';

/**
 * Controls the purchase of call minutes in the wallet. `ask` opens the confirmation for the package
 * on offer, and `confirm` buys this package.
 */
export function useCallMinutesPurchase(offeredProduct?: TrtcStoreProduct) {
  const purchase = usePurchaseConfirmation(buyCallMinutes);
  return {
    ...purchase,
    ask(): void {
      if (!offeredProduct) return;
      sensorTrack.click('consume_shop_click', getCallMinutesAnalyticsProperties(offeredProduct));
      purchase.ask(offeredProduct);
    },
  };
}
