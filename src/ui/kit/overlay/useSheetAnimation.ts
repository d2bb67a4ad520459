import { useEffect, useRef } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { Gesture } from 'react-native-gesture-handler';
import { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

const OPENING_ANIMATION = { duration: 300, easing: Easing.out(Easing.cubic) };
/**
 * The animation after the user lets go of a dragged sheet, which then closes or opens fully again.
 */
const DRAG_END_ANIMATION = { duration: 180, easing: Easing.out(Easing.quad) };
/** A drag that is faster than this closes the sheet even if it is short. In points per second. */
const MIN_FLING_SPEED = 700;
/**
 * A slow drag closes the sheet only if it is at least this long, as a fraction of the sheet's
 * height.
 */
const MIN_DRAG_FRACTION = 0.4;
/**
 * How long to wait after `onClose` for the parent to unmount the sheet. If the sheet is still
 * mounted then, the parent has decided to keep it open, so the sheet slides in again.
 */
const REOPEN_DELAY_MS = 200;

/** Animates a bottom sheet, which the user can close by dragging it down. */
export function useSheetAnimation(onClose: () => void) {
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

  const reopenTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(reopenTimer.current), []);
  const handleDraggedOut = () => {
    onClose();
    clearTimeout(reopenTimer.current);
    reopenTimer.current = setTimeout(() => {
      offset.value = withTiming(0, OPENING_ANIMATION);
    }, REOPEN_DELAY_MS);
  };

  /**
   * Creates a gesture for a part of the sheet, such as the title, by which the user can drag the
   * sheet. Each part needs a gesture object of its own.
   */
  const createDragGesture = (isEnabled: boolean) =>
    Gesture.Pan()
      .activeOffsetY(10)
      .failOffsetX([-10, 10])
      .onUpdate((event) => {
        // A drag during an animation ends the animation, and continues as if the sheet had been
        // fully open.
        offset.value = Math.max(0, event.translationY);
      })
      .onEnd((event) => {
        const isFling = event.velocityY > MIN_FLING_SPEED;
        const shouldClose = isFling || offset.value > height.value * MIN_DRAG_FRACTION;
        if (!shouldClose) {
          offset.value = withTiming(0, DRAG_END_ANIMATION);
        } else {
          offset.value = withTiming(height.value, DRAG_END_ANIMATION, (finished) => {
            if (finished) scheduleOnRN(handleDraggedOut);
          });
        }
      })
      .enabled(isEnabled);

  // Until the sheet's height is known, make the sheet transparent instead of moving it below the
  // screen. Otherwise, browsers would scroll the page to a focused text field in the sheet.
  const sheetStyle = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : 1,
    transform: [{ translateY: offset.value }],
  }));
  const backdropStyle = useAnimatedStyle(() => ({
    opacity: height.value === 0 ? 0 : 1 - offset.value / height.value,
  }));

  return { onLayout, createDragGesture, sheetStyle, backdropStyle };
}
