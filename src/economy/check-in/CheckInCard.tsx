import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { BRIGHT_PINK_TEXT_CLASS, ThemedActivityIndicator, useAppWidth } from '@/ui/kit';
import type { CheckInStatus } from './rewardDays';

const coinImage = require('../../../assets/economy/check-in/check-in-coin.png') as number;

/** Below this screen width, the cards are smaller, so that seven cards fit in a row. */
const NARROW_SCREEN_WIDTH = 360;

const STATUS_CLASSES: Record<CheckInStatus, string> = {
  completed: 'border-primary/20 bg-white opacity-30 dark:bg-white/10',
  next: 'border-primary bg-primary/20',
  incompleted: 'border-primary/20 bg-white dark:bg-primary/15',
};

interface CheckInCardProps {
  points: number;
  /** An image in the corner of the card. */
  icon?: ReactNode;
  status: CheckInStatus;
  /** Whether a check-in for this day is in progress. */
  isBusy: boolean;
}

/** One day of the check-in rewards, with the amount that the user gets. */
export function CheckInCard({ points, icon, status, isBusy }: CheckInCardProps) {
  const isNarrow = useAppWidth() < NARROW_SCREEN_WIDTH;
  const coinSize = isNarrow ? 20 : 26;
  return (
    <View className="w-full">
      <View
        className={cn(
          'min-h-[66px] items-center justify-center gap-1 rounded-[14px] border',
          STATUS_CLASSES[status],
        )}
      >
        <Text
          numberOfLines={1}
          allowFontScaling={false}
          className={cn(
            '[line-height:20px]',
            isNarrow ? '[font-size:13px]' : '[font-size:16px]',
            BRIGHT_PINK_TEXT_CLASS,
          )}
          style={{ fontFamily: 'Quicksand' }}
        >
          <Text className={isNarrow ? '[font-size:10px]' : '[font-size:12px]'}>+</Text>
          {points}
        </Text>
        {isBusy ? (
          <ThemedActivityIndicator size="small" style={{ height: coinSize }} />
        ) : (
          <Image
            source={coinImage}
            accessibilityLabel=""
            style={{ width: coinSize, height: coinSize }}
          />
        )}
      </View>
      {icon}
    </View>
  );
}
