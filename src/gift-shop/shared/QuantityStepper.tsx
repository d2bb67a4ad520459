/*
 * Draws a minus button, the quantity and a plus button. It keeps no state: a press only reports a
 * step, and the parent changes the quantity and passes the new one back.
 */
import { useTranslation } from 'react-i18next';
import { Text, TouchableOpacity, View } from 'react-native';
import { cn } from '@/core/app';
import { Minus, Plus } from '@/ui/icons';

interface QuantityStepperProps {
  quantity: number;
  /**
   * Reports a step instead of the new quantity, so that two presses before the next render can
   * both count. From 3, two presses on plus report 1 twice, not 4 twice.
   */
  onChange: (delta: 1 | -1) => void;
  className?: string;
}

const HIT_SLOP = { top: 6, bottom: 6 };
const BUTTON_CLASS = 'touch-target h-8 w-9 items-center justify-center';

/**
 * The buttons that change a quantity. The app's `Button` would ignore a second press within half a
 * second, but here each press must count.
 */
export function QuantityStepper({ quantity, onChange, className }: QuantityStepperProps) {
  const { t } = useTranslation();
  // The lowest quantity is 1. The plus button has no limit here, so any maximum is up to the
  // parent.
  const isMin = quantity <= 1;
  return (
    <View className={cn('min-h-8 flex-row items-center rounded-full bg-surface-muted', className)}>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={t('减少数量')}
        disabled={isMin}
        hitSlop={HIT_SLOP}
        className={BUTTON_CLASS}
        onPress={() => onChange(-1)}
      >
        <Minus disabled={isMin} />
      </TouchableOpacity>
      <Text
        aria-live="polite"
        className="min-w-5 text-center text-[16px] text-text"
        style={{ fontFamily: 'Quicksand' }}
      >
        {quantity}
      </Text>
      <TouchableOpacity
        accessibilityRole="button"
        accessibilityLabel={t('增加数量')}
        hitSlop={HIT_SLOP}
        className={BUTTON_CLASS}
        onPress={() => onChange(1)}
      >
        <Plus />
      </TouchableOpacity>
    </View>
  );
}
