import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import type { ReportPurchaseAction } from '../purchaseAction';
import { CallDurationConfirmModal } from './CallDurationConfirmModal';
import { PackageChoice } from './PackageChoice';
import { useCallPackages } from './useCallPackages';
import { usePurchase } from './usePurchase';

interface CallDurationTabContentProps {
  onPurchaseActionChange: ReportPurchaseAction;
}

/** The section of the wallet that sells call minutes. */
export function CallDurationTabContent({ onPurchaseActionChange }: CallDurationTabContentProps) {
  const { t } = useTranslation();
  const packages = useCallPackages();
  const { isLoading, chosen, products } = packages;
  const product = chosen ?? products[0];
  const { isAsking, isPurchasing, ask, confirm, cancel } = usePurchase(product);

  // A layout effect updates the button before the screen is drawn.
  useLayoutEffect(() => {
    onPurchaseActionChange({
      label: t('立即购买'),
      onPress: ask,
      disabled: isLoading || isPurchasing || !product,
      hint: t('*付费后仅限在本App内使用，查看《付费服务协议》'),
    });
  }, [onPurchaseActionChange, t, ask, isLoading, isPurchasing, product]);

  return (
    <>
      <PackageChoice packages={packages} />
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
