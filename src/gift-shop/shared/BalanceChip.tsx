import { Text, View } from 'react-native';
import { useAssets } from '@/core/balance';
import { cn } from '@/core/app';
import { Coin } from '@/ui/icons';
import { BRIGHT_PINK_TEXT_CLASS } from '@/ui/kit';
import { useAmountFormatter } from './Price';

export function BalanceChip() {
  const { assets, balance } = useAssets();
  const format = useAmountFormatter();
  return (
    <View className="min-h-7 flex-row items-center gap-1 rounded-full bg-white/70 pl-1.5 pr-2.5 dark:bg-black/25">
      <Coin size={16} />
      <Text
        className={cn('text-[14px] leading-7', BRIGHT_PINK_TEXT_CLASS)}
        style={{ fontFamily: 'Quicksand' }}
      >
        {assets ? format(balance) : '–'}
      </Text>
    </View>
  );
}
