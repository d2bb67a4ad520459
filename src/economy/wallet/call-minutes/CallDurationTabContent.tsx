import { useLayoutEffect } from 'react';
import type { AssetsPurchaseAction } from '../purchaseAction';
import { CallDurationConfirmModal } from './CallDurationConfirmModal';
import { CallMinutesPackageList } from './CallMinutesPackageList';
import { useCallMinutesPackages } from './useCallMinutesPackages';
import { useCallMinutesPurchase } from './useCallMinutesPurchase';

interface CallDurationTabContentProps {
  /**
   * Sets what the purchase button of the wallet does. All tabs of the wallet share this button,
   * which is in the footer, outside of the tabs.
   */
  onPurchaseActionChange: (action: AssetsPurchaseAction) => void;
}

/** The tab of the wallet that sells call minutes. */
export function CallDurationTabContent({ onPurchaseActionChange }: CallDurationTabContentProps) {
  const packages = useCallMinutesPackages();
  // If the chosen package is no longer on sale, offer the first package instead.
  const offeredProduct = packages.chosen ?? packages.products[0];
  const { ask, ...purchase } = useCallMinutesPurchase(offeredProduct);
  const canBuy = offeredProduct !== undefined && !packages.isLoading && !purchase.isPurchasing;

  // A layout effect runs before the screen is painted, so the button is never outdated.
  useLayoutEffect(() => {
    onPurchaseActionChange({ onPress: ask, disabled: !canBuy });
  }, [onPurchaseActionChange, ask, canBuy]);

  return (
    <>
      <CallMinutesPackageList packages={packages} />
      <CallDurationConfirmModal
        visible={purchase.isAsking}
        pirraPrice={purchase.product?.price ?? 0}
        minutes={purchase.product?.callMinutes ?? 0}
        isPurchasing={purchase.isPurchasing}
        onClose={purchase.cancel}
        onConfirm={() => void purchase.confirm()}
      />
    </>
  );
}
