import type { LayoutChangeEvent } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

const OPENING_ANIMATION = { duration: 300, easing: Easing.out(Easing.cubic) };
const CLOSING_ANIMATION = { duration: 180, easing: Easing.out(Easing.quad) };
/** Minimum speed of a drag that closes the sheet from any position, in points per second. */
const MIN_FLING_SPEED = 700;
const REOPEN_DELAY_MS = 200;

/** Animates a bottom sheet: it slides in, follows the finger, and slides out. */
export function useSheetAnimation(canClose: boolean, onClose: () => void) {
  const height = useSharedValue(0);
  /** Distance of the sheet from its open position, in points. */
  const offset = useSharedValue(0);

  const onLayout = (event: LayoutChangeEvent) => {
    const newHeight = event.nativeEvent.layout.height;
    if (height.value === 0 && newHeight > 0) {
      offset.value = newHeight;
      offset.value = withTiming(0, OPENING_ANIMATION);
    }
    height.value = newHeight;
  };

  const close = () => {
    onClose();
    // If the owner does not remove the sheet after `onClose`, slide the sheet in again.
    setTimeout(() => {
      offset.value = withTiming(0, OPENING_ANIMATION);
    }, REOPEN_DELAY_MS);
  };

  const createDragGesture = (enabled = true) =>
    Gesture.Pan()
      .activeOffsetY(10)
      .failOffsetX([-10, 10])
      .onUpdate((event) => {
        offset.value = Math.max(0, event.translationY);
      })
      .onEnd((event) => {
        const shouldClose = event.velocityY > MIN_FLING_SPEED || offset.value > height.value * 0.4;
        if (!shouldClose) {
          offset.value = withTiming(0, CLOSING_ANIMATION);
        } else {
          offset.value = withTiming(height.value, CLOSING_ANIMATION, (finished) => {
            if (finished) scheduleOnRN(close);
          });
        }
      })
      .enabled(enabled && canClose);

  // Until the height is known, the sheet is transparent and in its open position. It must not be
  // below the screen at that time: if one of its fields took the focus, the browser would scroll to
  // the field.
  const sheetStyle = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : 1,
    transform: [{ translateY: offset.value }],
  }));
  const backdropStyle = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : 1 - offset.value / height.value,
  }));

  return { onLayout, createDragGesture, sheetStyle, backdropStyle };
}
