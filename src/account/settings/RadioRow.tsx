import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';

interface RadioRowProps {
  label: string;
  isChosen: boolean;
  /** Shows whether it is chosen. */
  mark: ReactNode;
  onPress: () => void;
}

/** One of several values, in a card that holds more than them or marks them in its own way. */
export const RadioRow = ({ label, isChosen, mark, onPress }: RadioRowProps) => (
  <Pressable
    accessibilityRole="radio"
    aria-checked={isChosen}
    onPress={onPress}
    className="min-h-14 flex-row items-center justify-between gap-3 px-4 focus-visible:-outline-offset-2 active:bg-text/5"
  >
    <Text className={cn('shrink text-[16px] leading-6 text-text', isChosen && 'font-medium')}>
      {label}
    </Text>
    <View className="h-5 w-5">{mark}</View>
  </Pressable>
);
