import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { Keyboard, Pressable, TouchableOpacity, View } from 'react-native';
import ReanimatedSwipeable, {
  type SwipeableMethods,
} from 'react-native-gesture-handler/ReanimatedSwipeable';
import { cn } from '@/core/app';
import { Delete } from '@/ui/icons';
import { ThemedText } from '@/ui/kit';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';
import { GiftListImage } from '../../shared/GiftImage';
import { Price } from '../../shared/Price';
import { QuantityStepper } from '../../shared/QuantityStepper';
import type { CartRow } from './cartRows';

export interface CartItemProps {
  item: CartRow;
  onQuantityChange: (id: string, delta: 1 | -1) => void;
  /** If omitted, the gift cannot be removed. */
  onRemove?: (id: string) => void;
  onRegisterSwipeable?: (id: string, swipeable: SwipeableMethods | null) => void;
  onSwipeableOpen?: (id: string) => void;
  onSwipeableClose?: (id: string) => void;
  onCloseAllSwipeables?: () => void;
  className?: string;
}

const SWIPE_ANIMATION = { duration: 500 };
const HIT_SLOP = { top: 6, right: 6, left: 6, bottom: 2 };

export function CartItem({
  item,
  onQuantityChange,
  onRemove,
  onRegisterSwipeable,
  onSwipeableOpen,
  onSwipeableClose,
  onCloseAllSwipeables,
  className,
}: CartItemProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const { id, name, price, image, quantity } = item;
  const swipeable = useRef<SwipeableMethods>(null);

  useEffect(() => {
    onRegisterSwipeable?.(id, swipeable.current);
    return () => onRegisterSwipeable?.(id, null);
  }, [id, onRegisterSwipeable]);

  const card = (
    <Pressable
      accessible={false}
      tabIndex={-1}
      className={cn(
        'min-h-24 flex-row items-center gap-3 rounded-[20px] bg-surface p-2 pr-3 web:cursor-auto',
        className,
      )}
      onPress={() => {
        Keyboard.dismiss();
        onCloseAllSwipeables?.();
      }}
    >
      <GiftListImage source={image} className="w-[24%] max-w-[89px] rounded-[14px]" />
      <View className="shrink grow gap-2">
        <View className="min-h-8 flex-row items-center justify-between">
          <ThemedText
            numberOfLines={2}
            className="shrink font-bold"
            style={{ lineHeight: scaleFontSizeInBrowsers(20) }}
          >
            {name}
          </ThemedText>
          {onRemove ? (
            // The user can also swipe the card to reveal a delete button. This button is for users
            // who cannot swipe, or do not know that they can.
            <TouchableOpacity
              accessibilityRole="button"
              accessibilityLabel={`${t('删除')} ${name}`}
              hitSlop={HIT_SLOP}
              className="touch-target h-8 w-9 items-center justify-center"
              onPress={() => onRemove(id)}
            >
              <Delete size={20} color={rgbToRgba(colors.text, 0.5)} />
            </TouchableOpacity>
          ) : null}
        </View>
        <View className="flex-row items-center justify-between">
          <Price amount={price} size={18} className="shrink" />
          <QuantityStepper quantity={quantity} onChange={(delta) => onQuantityChange(id, delta)} />
        </View>
      </View>
    </Pressable>
  );
  if (!onRemove) return card;

  const remove = () => {
    swipeable.current?.close();
    onRemove(id);
  };
  return (
    <ReanimatedSwipeable
      ref={swipeable}
      animationOptions={SWIPE_ANIMATION}
      overshootRight={false}
      renderRightActions={() => (
        // The card has another delete button for screen readers, so hide this button from them.
        <Pressable
          accessible={false}
          tabIndex={-1}
          className="-ml-8 w-[114px] items-center justify-center gap-1 rounded-r-[20px] bg-hint-warning pl-8"
          onPress={remove}
        >
          <Delete />
          <ThemedText type="sm" color="#ffffff">
            {t('删除')}
          </ThemedText>
        </Pressable>
      )}
      onSwipeableWillOpen={() => onSwipeableOpen?.(id)}
      onSwipeableWillClose={() => onSwipeableClose?.(id)}
    >
      {card}
    </ReanimatedSwipeable>
  );
}
