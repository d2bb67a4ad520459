/*
 * Draws the header of a collapsible section as one wide button. It holds no state: the parent
 * passes `isOpen` and changes it in `onPress`. Screen readers get the state from `aria-expanded`,
 * so the plus or minus sign is hidden from them.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { Button, ThemedText } from '@/ui/kit';

interface SectionHeaderProps {
  title: string;
  summary: string;
  isOpen: boolean;
  onPress: () => void;
  /** Replaces the default icon, a plus or minus sign. */
  indicator?: ReactNode;
}

/**
 * An `indicator` of null or undefined gives the default sign, but false shows no icon at all.
 */
export const SectionHeader = ({
  title,
  summary,
  isOpen,
  onPress,
  indicator,
}: SectionHeaderProps) => (
  <Button
    aria-expanded={isOpen}
    className="min-h-11 w-full justify-between gap-3"
    onPress={onPress}
  >
    <View className="shrink">
      <ThemedText className="font-semibold">{title}</ThemedText>
      <Text numberOfLines={1} className="text-[12px] leading-4 text-text/70">
        {summary}
      </Text>
    </View>
    {indicator ?? (
      <Text
        aria-hidden
        allowFontScaling={false}
        className="h-7 w-7 shrink-0 rounded-full bg-text/10 text-center text-text [font-size:16px] [line-height:28px]"
      >
        {isOpen ? '−' : '+'}
      </Text>
    )}
  </Button>
);
