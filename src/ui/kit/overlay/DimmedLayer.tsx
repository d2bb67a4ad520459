import type { ReactNode } from 'react';
import { Pressable } from 'react-native';
import Animated from 'react-native-reanimated';
import { cn } from '@/core/app';
import { useBackdropPress } from './useBackdropPress';
import { useKeyboardSpace } from './useKeyboardSpace';

interface DimmedLayerProps {
  /** For the backdrop, which dims the screen and takes the presses beside the content. */
  backdropClassName: string;
  onPressBackdrop?: () => void;
  className?: string;
  children: ReactNode;
}

/** Fills a modal: its content stands in the middle of what the keyboard leaves free. */
export const DimmedLayer = ({
  backdropClassName,
  onPressBackdrop,
  className,
  children,
}: DimmedLayerProps) => (
  <Animated.View
    style={useKeyboardSpace()}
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
