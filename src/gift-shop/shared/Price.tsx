/*
 * Shows an amount in pink, written in the number format of the current language, with the unit
 * after it. The formatter is a separate hook, so that other components can format amounts the same
 * way.
 */
import { Text } from 'react-native';
import { useTranslation } from 'react-i18next';
import { cn } from '@/core/app';
import { formatNumber } from '@/core/i18n/formats';
import { BRIGHT_PINK_TEXT_CLASS } from '@/ui/kit';
import { scaleFontSizeInBrowsers } from '@/ui/theme/scaleFontSizeInBrowsers';

export function useAmountFormatter() {
  // `useTranslation` renders the component again when the language changes, so the amount is then
  // formatted anew.
  const { i18n } = useTranslation();
  return (amount: number) => formatNumber(amount, i18n.language);
}

interface PriceProps {
  amount: number;
  /** The font size of the amount. The unit after it is smaller. */
  size: number;
  className?: string;
  unitClassName?: string;
}

/**
 * The line height is 1.2 times the font size: a `size` of 20 gives 24, before both are scaled.
 */
export function Price({ amount, size, className, unitClassName }: PriceProps) {
  const format = useAmountFormatter();
  return (
    <Text className={cn(BRIGHT_PINK_TEXT_CLASS, className)}>
      <Text
        style={{
          fontFamily: 'Quicksand',
          fontSize: scaleFontSizeInBrowsers(size),
          lineHeight: scaleFontSizeInBrowsers(size * 1.2),
        }}
      >
        {format(amount)}
      </Text>
      <Text className={cn('text-[12px] font-medium', unitClassName)}> pirra</Text>
    </Text>
  );
}
