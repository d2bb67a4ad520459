import type { ReactNode } from 'react';
import { useReanimatedKeyboardAnimation } from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { isIos } from '@/core/app';
import { useComposerPaddingBehindKeyboard } from '../../composer/bar/useComposerBottomPadding';
import { PanelHeightContext } from '../../composer/panels/PanelHeightContext';

/**
 * Keeps the messages and the composer visible above the keyboard, or above the panel that replaces
 * the keyboard.
 */
export function AvoidingViewChat({ children }: { children: ReactNode }) {
  const { height, progress } = useReanimatedKeyboardAnimation();
  const paddingUnderKeyboard = useComposerPaddingBehindKeyboard();
  const panelHeight = useSharedValue(0);
  const animatedStyle = useAnimatedStyle(() => {
    const keyboardHeight = Math.max(0, -height.value - paddingUnderKeyboard * progress.value);
    const offset = keyboardHeight + panelHeight.value * (1 - progress.value);
    // On iOS, move the content up. Resizing the list instead would need a new layout in every frame
    // of the animation.
    return isIos ? { transform: [{ translateY: -offset }] } : { paddingBottom: offset };
  });
  return (
    <PanelHeightContext value={panelHeight}>
      <Animated.View style={[{ flex: 1 }, animatedStyle]}>{children}</Animated.View>
    </PanelHeightContext>
  );
}
