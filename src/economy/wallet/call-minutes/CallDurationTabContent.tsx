import { useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ErrorState, ThemedText } from '@/ui/kit';
import type { ReportPurchaseAction } from '../purchaseAction';
import { CallDurationConfirmModal } from './CallDurationConfirmModal';
import { PackageCard } from './PackageCard';
import { useCallPackages } from './useCallPackages';
import { usePurchase } from './usePurchase';

interface CallDurationTabContentProps {
  onPurchaseActionChange: ReportPurchaseAction;
}

/** The section of the wallet in which Pirra become call minutes. */
export function CallDurationTabContent({ onPurchaseActionChange }: CallDurationTabContentProps) {
  const { t } = useTranslation();
  const { products, isLoading, chosenId, setChosenId, product, ...loading } = useCallPackages();
  const { isAsking, isPurchasing, ask, confirm, cancel } = usePurchase(product);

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
      <View
        role="radiogroup"
        aria-label={t('语音通话')}
        className="flex-row flex-wrap justify-between gap-y-3"
      >
        {products.map((one) => (
          <PackageCard
            key={one.id}
            product={one}
            isSelected={one.id === chosenId}
            onSelect={() => setChosenId(one.id)}
          />
        ))}
      </View>
      {loading.isError && products.length === 0 ? (
        <ErrorState onRetry={() => void loading.refetch()} />
      ) : null}
      {!isLoading && !loading.isError && products.length === 0 ? (
        <ThemedText type="md" className="py-8 text-center text-text/70">
          {t('暂无可购买的通话时长套餐')}
        </ThemedText>
      ) : null}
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
