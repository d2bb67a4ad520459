import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { cn } from '@/core/app';
import { useAtomValue } from '@/core/state';
import { Coin } from '@/ui/icons';
import { GradientButton, ThemedText } from '@/ui/kit';
import { FittedText } from '@/ui/kit/FittedText';
import { giftPurchaseLock } from '../purchase/sendGiftPurchase';
import { useAmountFormatter } from './Price';

interface CartFooterProps {
  totalPrice: number;
  totalQuantity: number;
  submitText?: string;
  onCheckout: () => void;
  className?: string;
}

export function CartFooter({
  totalPrice,
  totalQuantity,
  submitText,
  onCheckout,
  className,
}: CartFooterProps) {
  const { t } = useTranslation();
  const format = useAmountFormatter();
  const isBuying = useAtomValue(giftPurchaseLock.isRunningAtom);
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      className={cn(
        'w-full flex-row items-center gap-2 rounded-t-3xl bg-surface pl-5 pr-4 pt-3.5',
        className,
      )}
      style={{ paddingBottom: Math.max(bottom, 14) }}
    >
      <Coin size={32} />
      <View className="shrink grow flex-row flex-wrap items-baseline gap-x-2">
        <FittedText
          minimumFontScale={0.6}
          className="text-[28px] leading-8 text-text"
          style={{ fontFamily: 'Quicksand' }}
        >
          {format(totalPrice)}
        </FittedText>
        <ThemedText type="comment" className="text-text/70">
          pirra
        </ThemedText>
      </View>
      <GradientButton
        text={submitText ?? t('结算')}
        disabled={totalQuantity === 0}
        isBusy={isBuying}
        className="h-[52px] px-6 py-0"
        textClassName="text-[18px]"
        onPress={onCheckout}
      />
    </View>
  );
}
