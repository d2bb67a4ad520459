import { useLayoutEffect, useMemo, useState } from 'react';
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

/** Returns an object that changes only if one of the sizes changes. */
const useCropBounds = (fitted: Size, frame: Size): CropBounds =>
  useMemo(
    () => ({
      fitted: { width: fitted.width, height: fitted.height },
      frame: { width: frame.width, height: frame.height },
    }),
    [fitted.width, fitted.height, frame.width, frame.height],
  );

/**
 * Position and zoom of the image under the crop frame. Gestures change them on the UI thread, so
 * the image follows the fingers even when the app is busy. When the size of the image (`fitted`) or
 * of the frame changes, the image returns to its initial position.
 */
export function useCropPosition(fitted: Size, frame: Size) {
  const bounds = useCropBounds(fitted, frame);
  const sharedBounds = useSharedValue(bounds);
  /**
   * Where the fingers have moved the image. They can move further than the image, which always
   * covers the frame. The image follows again when the fingers come back.
   */
  const target = useSharedValue(getInitialCropPosition(bounds));
  useLayoutEffect(() => {
    sharedBounds.set(bounds);
    target.set(getInitialCropPosition(bounds));
  }, [bounds, sharedBounds, target]);

  /** Returns the position of the image on the screen. */
  const getPosition = (): CropPosition => {
    'worklet';
    return limitCropPosition(target.get(), sharedBounds.get());
  };
  const imageStyle = useAnimatedStyle(() => {
    // Do not call `getPosition` here: a style only follows the shared values that it reads itself.
    const { scale, x, y } = limitCropPosition(target.get(), sharedBounds.get());
    return { transform: [{ translateX: x }, { translateY: y }, { scale }] };
  });

  /** The bounds in which the user has moved the image. Outdated after the bounds have changed. */
  const [boundsOfMovedImage, setBoundsOfMovedImage] = useState<CropBounds>();
  const updateIsMoved = (position: CropPosition) =>
    setBoundsOfMovedImage(isInitialCropPosition(position, bounds) ? undefined : bounds);
  const moveTo = (position: CropPosition) => {
    target.set(position);
    updateIsMoved(position);
  };

  // The gestures call the next three functions on the UI thread.
  const beginGesture = () => {
    'worklet';
    target.set(getPosition());
  };
  const followFingers = (move: ImageMove) => {
    'worklet';
    target.set(moveCropPosition(target.get(), move));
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
    isMoved: boundsOfMovedImage === bounds,
    restore: () => moveTo(getInitialCropPosition(bounds)),
    /** Moves or zooms the image without a gesture: for the mouse wheel and the keyboard. */
    moveImage: (move: ImageMove) =>
      moveTo(limitCropPosition(moveCropPosition(getPosition(), move), bounds)),
  };
}
