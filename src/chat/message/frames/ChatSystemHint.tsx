import type { ReactNode } from 'react';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { ThemedText, type ThemedTextProps } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useThemeContext } from '@/ui/theme';

interface ChatSystemHintProps {
  className?: string;
  children: ReactNode;
}

/** A centred label for chat notices without a sender. */
export const ChatSystemHint = ({ className, children }: ChatSystemHintProps) => (
  <View className={cn('w-full flex-row justify-center px-4', className)}>
    <View className="max-w-full rounded-full bg-surface/60 px-3 py-1">{children}</View>
  </View>
);

export function ChatSystemHintText({ className, ...text }: ThemedTextProps) {
  const { colorScheme } = useThemeContext();
  return (
    <ThemedText
      color={FIGMA_COLOR_TOKENS[colorScheme].primeContrastDark60}
      className={cn('text-center', className)}
      {...text}
    />
  );
}
