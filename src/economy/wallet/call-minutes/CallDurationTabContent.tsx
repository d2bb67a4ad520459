import { useEffectEvent, useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import type { PurchaseActionSetter } from '../purchaseAction';
import { CallDurationConfirmModal } from './CallDurationConfirmModal';
import { CallMinutesPackageList } from './CallMinutesPackageList';
import { useCallMinutesPackages } from './useCallMinutesPackages';
import { useCallMinutesPurchase } from './useCallMinutesPurchase';

interface CallDurationTabContentProps {
  /**
   * Sets what the purchase button of the wallet does. All tabs of the wallet share this button,
   * which is in the footer, outside of the tabs.
   */
  onPurchaseActionChange: PurchaseActionSetter;
}

/** The tab of the wallet that sells call minutes. */
export function CallDurationTabContent({ onPurchaseActionChange }: CallDurationTabContentProps) {
  const { t } = useTranslation();
  const packages = useCallMinutesPackages();
  // If the chosen package is no longer on sale, offer the first package instead.
  const offeredProduct = packages.chosen ?? packages.products[0];
  const purchase = useCallMinutesPurchase(offeredProduct);
  const canBuy = offeredProduct !== undefined && !packages.isLoading && !purchase.isPurchasing;

  const askToConfirm = useEffectEvent(() => purchase.ask());
  // A layout effect runs before the screen is painted, so the button is never outdated.
  useLayoutEffect(() => {
    onPurchaseActionChange({
      label: t('立即购买'),
      onPress: () => askToConfirm(),
      disabled: !canBuy,
      hint: t('*付费后仅限在本App内使用，查看《付费服务协议》'),
    });
  }, [onPurchaseActionChange, t, canBuy]);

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
