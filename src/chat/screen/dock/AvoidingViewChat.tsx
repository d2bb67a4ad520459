import type { ReactNode } from 'react';
import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { isIos } from '@/core/app';
import { useSparedSpace } from '../../composer/bar/useBottomSpace';
import { PanelHeight } from '../../composer/panels/PanelHeight';

/**
 * Keeps the list and the composer clear of the keyboard and the panel, frame by frame. They stand on
 * both while one takes the other's place, so that nothing leaps.
 */
export function AvoidingViewChat({ children }: { children: ReactNode }) {
  const { height, progress } = useReanimatedKeyboardAnimation();
  const spared = useSparedSpace();
  const panel = useSharedValue(0);
  const space = useAnimatedStyle(() => {
    const keyboard = Math.max(0, -height.value - spared * progress.value);
    const rise = keyboard + panel.value * (1 - progress.value);
    // Moving the content as it is spares the list a new layout in every frame.
    return isIos ? { transform: [{ translateY: -rise }] } : { paddingBottom: rise };
  });
  return (
    <PanelHeight value={panel}>
      <Animated.View style={[{ flex: 1 }, space]}>{children}</Animated.View>
    </PanelHeight>
  );
}
