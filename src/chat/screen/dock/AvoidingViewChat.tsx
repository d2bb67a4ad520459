import type { ReactNode } from 'react';
import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { isIos } from '@/core/app';

/** Keeps the list and the composer clear of the keyboard, frame by frame. */
export function AvoidingViewChat({ children }: { children: ReactNode }) {
  const { height } = useReanimatedKeyboardAnimation();
  // Moving the content as it is spares the list a new layout in every frame.
  const space = useAnimatedStyle(() =>
    isIos
      ? { transform: [{ translateY: height.value }] }
      : { paddingBottom: Math.max(0, -height.value) },
  );
  return <Animated.View style={[{ flex: 1 }, space]}>{children}</Animated.View>;
}
