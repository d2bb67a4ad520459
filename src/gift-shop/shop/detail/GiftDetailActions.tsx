import { useTranslation } from 'react-i18next';
import { TouchableOpacity, View } from 'react-native';
import { cn } from '@/core/app';
import { GiftCartIcon } from '@/ui/icons';
import { BRIGHT_PINK_TEXT_CLASS, GradientButton } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';

export interface GiftDetailActionsProps {
  onGoToCart: () => void;
  onAddToCart: () => void;
  onBuyNow: () => void;
}

export function GiftDetailActions({ onGoToCart, onAddToCart, onBuyNow }: GiftDetailActionsProps) {
  const { t } = useTranslation();
  return (
    <View className="w-full flex-row items-center gap-3 px-4 pt-5">
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={t('购物车')}
        onPress={onGoToCart}
      >
        <GiftCartIcon size={56} />
      </TouchableOpacity>
      <View className="h-[50px] shrink grow flex-row overflow-hidden rounded-full border border-primary/50">
        <TouchableOpacity
          accessibilityRole="button"
          className="shrink grow basis-0 items-center justify-center bg-surface px-2"
          onPress={onAddToCart}
        >
          <FittedText
            minimumFontScale={0.7}
            className={cn('text-center text-[16px] font-bold leading-6', BRIGHT_PINK_TEXT_CLASS)}
          >
            {t('加入购物车')}
          </FittedText>
        </TouchableOpacity>
        <GradientButton
          text={t('立即购买')}
          className="shrink grow basis-0 rounded-none px-2 py-0"
          textClassName="text-[16px]"
          onPress={onBuyNow}
        />
      </View>
    </View>
  );
}
