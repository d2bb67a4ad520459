import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import type { PurchaseActionSetter } from '../purchaseAction';
import { CallDurationConfirmModal } from './CallDurationConfirmModal';
import { CallMinutesPackageList } from './CallMinutesPackageList';
import { useCallMinutesPackages } from './useCallMinutesPackages';
import { useCallMinutesPurchase } from './useCallMinutesPurchase';

interface CallDurationTabContentProps {
  /**
   * Called when the label or the action of the purchase button changes. The button is in the
   * wallet's footer, outside of this component.
   */
  onPurchaseActionChange: PurchaseActionSetter;
}

/** The section of the wallet that sells call minutes. */
export function CallDurationTabContent({ onPurchaseActionChange }: CallDurationTabContentProps) {
  const { t } = useTranslation();
  const packages = useCallMinutesPackages();
  // If the chosen package is no longer on sale, offer the first package instead.
  const product = packages.chosen ?? packages.products[0];
  const { isAsking, isPurchasing, ask, confirm, cancel } = useCallMinutesPurchase(product);
  const canBuy = product !== undefined && !packages.isLoading && !isPurchasing;

  // The wallet page renders the purchase button. Update the button in a layout effect, before the
  // screen is painted, so that the button is never outdated.
  useLayoutEffect(() => {
    onPurchaseActionChange({
      label: t('立即购买'),
      onPress: ask,
      disabled: !canBuy,
      hint: t('*付费后仅限在本App内使用，查看《付费服务协议》'),
    });
  }, [onPurchaseActionChange, t, ask, canBuy]);

  return (
    <>
      <CallMinutesPackageList packages={packages} />
      <CallDurationConfirmModal
        visible={isAsking}
        pirraPrice={product?.price ?? 0}
        minutes={product?.callMinutes ?? 0}
        isPurchasing={isPurchasing}
        onClose={cancel}
        onConfirm={() => void confirm()}
      />
    </>
  );
}
