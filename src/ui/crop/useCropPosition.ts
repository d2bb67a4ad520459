import { useEffectEvent, useLayoutEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { CropPosition, Size } from './cropGeometry';
import {
  getInitialCropPosition,
  isInitialCropPosition,
  limitCropPosition,
  moveCropPosition,
  type CropBounds,
  type ImageMove,
} from './cropPosition';

/**
 * Position and zoom of the image under the crop frame. Both return to their initial values when the
 * size of the image (`fitted`) or of the frame changes.
 */
export function useCropPosition(fitted: Size, frame: Size) {
  const bounds: CropBounds = { fitted, frame };
  const sharedBounds = useSharedValue(bounds);
  /**
   * The position to which the user has moved the image, without limits. On the screen, the image
   * stops when its edge reaches the frame, and follows the fingers again when they come back.
   */
  const unlimitedPosition = useSharedValue(getInitialCropPosition(bounds));
  const reset = useEffectEvent(() => {
    sharedBounds.set(bounds);
    unlimitedPosition.set(getInitialCropPosition(bounds));
  });
  const sizes = [fitted.width, fitted.height, frame.width, frame.height].join();
  useLayoutEffect(() => {
    reset();
  }, [sizes]);

  const getPosition = (): CropPosition => {
    'worklet';
    return limitCropPosition(unlimitedPosition.get(), sharedBounds.get());
  };
  const imageStyle = useAnimatedStyle(() => {
    // Do not call `getPosition` here: a style only follows the shared values that it reads itself.
    const { scale, x, y } = limitCropPosition(unlimitedPosition.get(), sharedBounds.get());
    return { transform: [{ translateX: x }, { translateY: y }, { scale }] };
  });

  /**
   * The value of `sizes` when the user last moved the image. If `sizes` has changed since then, the
   * image is back at its initial position.
   */
  const [sizesOfMovedImage, setSizesOfMovedImage] = useState<string>();
  const isMoved = sizesOfMovedImage === sizes;
  const updateIsMoved = (position: CropPosition) =>
    setSizesOfMovedImage(isInitialCropPosition(position, bounds) ? undefined : sizes);

  /** Moves the image without a gesture. */
  const setPosition = (position: CropPosition) => {
    unlimitedPosition.set(position);
    updateIsMoved(position);
  };

  // The gestures call the next three functions on the UI thread.
  const beginGesture = () => {
    'worklet';
    unlimitedPosition.set(getPosition());
  };
  const followFingers = (move: ImageMove) => {
    'worklet';
    unlimitedPosition.set(moveCropPosition(unlimitedPosition.get(), move));
  };
  const endGesture = () => {
    'worklet';
    scheduleOnRN(updateIsMoved, getPosition());
  };
  const pan = Gesture.Pan()
    .averageTouches(true)
    .onStart(beginGesture)
    .onChange(({ changeX, changeY }) => followFingers({ x: changeX, y: changeY }))
    .onEnd(endGesture);
  const pinch = Gesture.Pinch()
    .onStart(beginGesture)
    .onChange(({ scaleChange }) => followFingers({ zoom: scaleChange }))
    .onEnd(endGesture);

  return {
    gesture: Gesture.Simultaneous(pan, pinch),
    imageStyle,
    getPosition,
    /** Whether the user has moved or zoomed the image. If not, `restore` has no effect. */
    isMoved,
    restore: () => setPosition(getInitialCropPosition(bounds)),
    /** Moves or zooms the image with the mouse wheel or the keyboard. */
    moveImage(move: ImageMove) {
      const newPosition = moveCropPosition(getPosition(), move);
      setPosition(limitCropPosition(newPosition, bounds));
    },
  };
}
