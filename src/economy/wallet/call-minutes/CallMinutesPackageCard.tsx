import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { formatNumber } from '@/core/i18n/formats';
import { Coin, Selected, UnSelected } from '@/ui/icons';
import { BRIGHT_PINK_TEXT_CLASS, Button } from '@/ui/kit';
import type { TrtcStoreProduct } from './storeProducts';

interface CallMinutesPackageCardProps {
  product: TrtcStoreProduct;
  isSelected: boolean;
  isCompact?: boolean;
  onSelect: () => void;
}

const PACKAGE_CARD_SIZES = {
  large: {
    box: 'min-h-[92px] gap-1 rounded-[20px] py-3',
    minutes: 'text-[28px] leading-8',
    price: 'text-[15px]',
    coin: 16,
  },
  compact: {
    box: 'min-h-[67px] gap-0.5 rounded-[18px] py-2',
    minutes: 'text-[21px] leading-[25px]',
    price: 'text-[14px]',
    coin: 14,
  },
};

export function CallMinutesPackageCard({
  product,
  isSelected,
  isCompact,
  onSelect,
}: CallMinutesPackageCardProps) {
  const { t, i18n } = useTranslation();
  const [minutes, price] = [product.callMinutes, product.price].map((amount) =>
    formatNumber(amount, i18n.language),
  );
  const size = PACKAGE_CARD_SIZES[isCompact ? 'compact' : 'large'];
  const SelectionIcon = isSelected ? Selected : UnSelected;
  return (
    <Button
      accessibilityRole="radio"
      aria-checked={isSelected}
      accessibilityLabel={`${minutes} ${t('分钟')}, ${price} Pirra`}
      className={cn(
        'w-[48.5%] flex-col border-[1.5px] px-2',
        size.box,
        isSelected ? 'border-primary bg-[#FFF3F7] dark:bg-[#372A2E]' : 'border-text/10 bg-surface',
      )}
      onPress={onSelect}
    >
      {isCompact ? null : (
        <View className="absolute right-2.5 top-2.5">
          <SelectionIcon width={18} height={18} />
        </View>
      )}
      <Text
        className={cn(
          'w-full text-center text-[13px] font-medium',
          isSelected ? BRIGHT_PINK_TEXT_CLASS : 'text-text',
        )}
      >
        <Text className={size.minutes} style={{ fontFamily: 'Quicksand' }}>
          {minutes}
        </Text>{' '}
        {t('分钟')}
      </Text>
      <View className="flex-row items-center gap-1">
        <Coin size={size.coin} />
        <Text
          className={cn('leading-5 text-text/70', size.price)}
          style={{ fontFamily: 'Quicksand' }}
        >
          {price}
        </Text>
      </View>
    </Button>
  );
}
