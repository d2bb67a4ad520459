import type { ReactNode } from 'react';
import { Pressable } from 'react-native';
import Animated from 'react-native-reanimated';
import { cn } from '@/core/app';
import { useBackdropPress } from './useBackdropPress';
import { useKeyboardPadding } from './useKeyboardPadding';

interface DimmedLayerProps {
  /** Class names of the backdrop, which dims the screen and handles presses outside the content. */
  backdropClassName: string;
  onPressBackdrop?: () => void;
  className?: string;
  children: ReactNode;
}

/**
 * Fills a modal with a dimmed backdrop, and centres the content in the space above the keyboard.
 */
export const DimmedLayer = ({
  backdropClassName,
  onPressBackdrop,
  className,
  children,
}: DimmedLayerProps) => (
  <Animated.View
    style={useKeyboardPadding()}
    className={cn('flex-1 items-center justify-center', className)}
  >
    {children}
    <Pressable
      accessible={false}
      tabIndex={-1}
      className={cn('absolute inset-0 -z-10', backdropClassName)}
      onPress={useBackdropPress(onPressBackdrop)}
    />
  </Animated.View>
);
