import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { cn } from '@/core/app';

interface RadioRowProps {
  label: string;
  isChosen: boolean;
  /** An icon that shows whether the row is selected. */
  icon: ReactNode;
  onPress: () => void;
}

/**
 * One option of a list in a card. The caller provides the icon that shows whether the option is
 * selected.
 */
export const RadioRow = ({ label, isChosen, icon, onPress }: RadioRowProps) => (
  <Pressable
    accessibilityRole="radio"
    aria-checked={isChosen}
    onPress={onPress}
    className="min-h-14 flex-row items-center justify-between gap-3 px-4 focus-visible:-outline-offset-2 active:bg-text/5"
  >
    <Text className={cn('shrink text-[16px] leading-6 text-text', isChosen && 'font-medium')}>
      {label}
    </Text>
    <View className="h-5 w-5">{icon}</View>
  </Pressable>
);
