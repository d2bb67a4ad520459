/*
 * Draws a rounded pill that fits its content. A string gets the pill's text style and theme color,
 * while other children, such as an icon, are rendered unchanged.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';

interface AttributePillProps {
  /**
   * Pass text as a single string. JSX such as `{height} cm` arrives as an array, so it would not
   * be wrapped in `Text`.
   */
  children: ReactNode;
  /** The accessibility label of the pill. Set it if the pill contains an icon instead of text. */
  label?: string;
  /**
   * Has no effect unless `children` is a string.
   */
  textClassName?: string;
}

export function AttrPill({ children, label, textClassName }: AttributePillProps) {
  const { colorScheme } = useTheme();
  return (
    <View
      {...(label && { role: 'img', 'aria-label': label })}
      className="min-h-[26px] max-w-full justify-center rounded-full bg-text/[0.07] px-2.5 py-1"
    >
      {typeof children === 'string' ? (
        <Text
          className={cn('text-[13px] leading-[18px]', textClassName)}
          style={{ color: FIGMA_COLOR_TOKENS[colorScheme].linePrimary }}
        >
          {children}
        </Text>
      ) : (
        children
      )}
    </View>
  );
}
