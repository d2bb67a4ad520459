/*
 * Renders one row of the list from a bill and a date formatter, both passed in by the parent. The
 * sign of the amount decides the prefix and the colour, while the number is formatted without its
 * sign for the current language. The title passes through `getLocalizedBillTitle`, as its language
 * can differ from the user's.
 */
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import type { BillRecord } from '@/core/balance';
import { formatNumber } from '@/core/i18n/formats';
import { Coin } from '@/ui/icons';
import { BRIGHT_PINK_TEXT_CLASS, ThemedText } from '@/ui/kit';
import { getLocalizedBillTitle } from './getLocalizedBillTitle';

interface TransactionItemProps {
  bill: BillRecord;
  isLast: boolean;
  formatDateTime: (time: Date) => string;
}

/**
 * Shows the title, the time and the amount of a bill (an entry in the history of the user's
 * balance).
 */
export function TransactionItem({ bill, isLast, formatDateTime }: TransactionItemProps) {
  const { t, i18n } = useTranslation();
  // Zero does not count as income, so it gets the minus sign and the colour of spent amounts.
  const isIncome = bill.amount > 0;
  // The sign is removed here and added again below: for -50, the 50 is formatted and then gets a
  // "-" in front. Without `Math.abs`, the minus sign could appear twice.
  const amount = formatNumber(Math.abs(bill.amount), i18n.language);
  return (
    <View
      className={cn(
        'flex-row items-center gap-3 rounded-[20px] bg-surface px-4 py-3.5',
        !isLast && 'mb-3',
      )}
    >
      <View className="flex-1 gap-1">
        <ThemedText type="moment" numberOfLines={2} className="font-medium">
          {getLocalizedBillTitle(bill.title, t)}
        </ThemedText>
        <ThemedText type="sm" className="text-text/70">
          {formatDateTime(bill.createdAt)}
        </ThemedText>
      </View>
      <View className="flex-row items-center gap-1.5">
        <Text
          className={cn(
            'text-[18px] leading-6',
            isIncome ? BRIGHT_PINK_TEXT_CLASS : 'text-success',
          )}
          style={{ fontFamily: 'Quicksand' }}
        >
          {`${isIncome ? '+' : '-'}${amount}`}
        </Text>
        <Coin size={20} />
      </View>
    </View>
  );
}
