import type { LayoutChangeEvent } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

const OPENING = { duration: 300, easing: Easing.out(Easing.cubic) };
const CLOSING = { duration: 180, easing: Easing.out(Easing.quad) };
/** A drag that ends faster than this, in points a second, closes the sheet from anywhere. */
const FLING_SPEED = 700;
const RETURN_DELAY_MS = 200;

/** How a sheet rises, follows the finger and falls. */
export function useSheetMotion(canClose: boolean, onClose: () => void) {
  const height = useSharedValue(0);
  /** How far the sheet is below its open place. */
  const offset = useSharedValue(0);

  const onLayout = (event: LayoutChangeEvent) => {
    const measured = event.nativeEvent.layout.height;
    if (height.value === 0 && measured > 0) {
      offset.value = measured;
      offset.value = withTiming(0, OPENING);
    }
    height.value = measured;
  };

  const close = () => {
    onClose();
    // An owner that keeps the sheet gets it back.
    setTimeout(() => {
      offset.value = withTiming(0, OPENING);
    }, RETURN_DELAY_MS);
  };

  const drag = (enabled = true) =>
    Gesture.Pan()
      .activeOffsetY(10)
      .failOffsetX([-10, 10])
      .onUpdate((event) => {
        offset.value = Math.max(0, event.translationY);
      })
      .onEnd((event) => {
        const closes = event.velocityY > FLING_SPEED || offset.value > height.value * 0.4;
        if (!closes) offset.value = withTiming(0, CLOSING);
        else {
          offset.value = withTiming(height.value, CLOSING, (finished) => {
            if (finished) scheduleOnRN(close);
          });
        }
      })
      .enabled(enabled && canClose);

  // Until it is measured the sheet waits unseen in its open place: a field that takes the focus
  // below the edge of the screen would make the browser scroll to it.
  const sheetStyle = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : 1,
    transform: [{ translateY: offset.value }],
  }));
  const backdropStyle = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : 1 - offset.value / height.value,
  }));

  return { onLayout, drag, sheetStyle, backdropStyle };
}
