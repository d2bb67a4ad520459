import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Coin, Selected, UnSelected } from '@/ui/icons';
import { Button, PRICE_PINK } from '@/ui/kit';
import type { TrtcStoreProduct } from './storeProducts';

interface PackageCardProps {
  product: TrtcStoreProduct;
  isSelected: boolean;
  onSelect: () => void;
}

/** How many minutes, and what they cost. */
export function PackageCard({ product, isSelected, onSelect }: PackageCardProps) {
  const { t, i18n } = useTranslation();
  const [minutes, price] = [product.callMinutes, product.price].map((amount) =>
    amount.toLocaleString(i18n.language),
  );
  const color = isSelected ? PRICE_PINK : 'text-text';
  return (
    <Button
      accessibilityRole="radio"
      aria-checked={isSelected}
      accessibilityLabel={`${minutes} ${t('分钟')}, ${price} Pirra`}
      className={cn(
        'min-h-[92px] w-[48.5%] flex-col gap-1 rounded-[20px] border-[1.5px] px-2 py-3',
        isSelected ? 'border-primary bg-[#FFF3F7] dark:bg-[#372A2E]' : 'border-text/10 bg-surface',
      )}
      onPress={onSelect}
    >
      <View className="absolute right-2.5 top-2.5">
        {isSelected ? <Selected width={18} height={18} /> : <UnSelected width={18} height={18} />}
      </View>
      <Text numberOfLines={1} className={cn('text-[13px] font-medium', color)}>
        <Text style={{ fontFamily: 'Quicksand', fontSize: 28, lineHeight: 32 }}>{minutes}</Text>{' '}
        {t('分钟')}
      </Text>
      <View className="flex-row items-center gap-1">
        <Coin size={16} />
        <Text className="text-[15px] leading-5 text-text/70" style={{ fontFamily: 'Quicksand' }}>
          {price}
        </Text>
      </View>
    </Button>
  );
}
