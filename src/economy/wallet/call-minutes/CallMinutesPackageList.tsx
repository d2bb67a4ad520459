import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ListPlaceholder, ThemedText } from '@/ui/kit';
import { CallMinutesPackageCard } from './CallMinutesPackageCard';
import type { useCallMinutesPackages } from './useCallMinutesPackages';

interface CallMinutesPackageListProps {
  packages: ReturnType<typeof useCallMinutesPackages>;
  /** Makes the cards smaller. For screens with little space. */
  isCompact?: boolean;
}

/** Lists the packages on sale. If there are none, shows the reason. */
export function CallMinutesPackageList({ packages, isCompact }: CallMinutesPackageListProps) {
  const { t } = useTranslation();
  const { products, isLoading, isError, refetch, chosen, choose } = packages;
  if (products.length === 0) {
    return (
      <ListPlaceholder
        isLoading={isLoading}
        isError={isError}
        onRetry={() => void refetch()}
        empty={
          <ThemedText type="md" className="py-8 text-center text-text/70">
            {t('暂无可购买的通话时长套餐')}
          </ThemedText>
        }
      />
    );
  }
  return (
    <View
      role="radiogroup"
      aria-label={t('语音通话')}
      className="flex-row flex-wrap justify-between gap-y-3"
    >
      {products.map((product) => (
        <CallMinutesPackageCard
          key={product.id}
          product={product}
          isCompact={isCompact}
          isSelected={product === chosen}
          onSelect={() => choose(product)}
        />
      ))}
    </View>
  );
}
