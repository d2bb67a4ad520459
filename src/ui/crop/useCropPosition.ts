import { useEffectEvent, useLayoutEffect, useMemo, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import type { Size } from './cropGeometry';
import {
  getCropPositionAfterGesture,
  isInitialPosition,
  type CropBounds,
  type CropPosition,
} from './cropPosition';
import type { ImageMover } from './moveImage';
import { useSimultaneousGestures } from './useSimultaneousGestures';

const getInitialPosition = ({ minScale }: CropBounds): CropPosition => ({
  scale: minScale,
  x: 0,
  y: 0,
});

interface CropPositionOptions {
  /** The size of the image on the screen at zoom 1, in points. */
  fitted: Size;
  frame: Size;
  /** False while the image or the frame is missing. */
  hasImage: boolean;
}

/**
 * Position and zoom of the image under the crop frame. Gestures change them on the UI thread, so
 * the image follows the fingers even when the app is busy. When the size of the image or of the
 * frame changes, the image returns to its initial position.
 */
export function useCropPosition({ fitted, frame, hasImage }: CropPositionOptions) {
  // Memoized, because each new object moves the image back to its initial position.
  const bounds = useMemo(
    (): CropBounds => ({
      fittedWidth: fitted.width,
      fittedHeight: fitted.height,
      frameWidth: frame.width,
      frameHeight: frame.height,
      minScale: hasImage ? Math.max(frame.width / fitted.width, frame.height / fitted.height) : 1,
    }),
    [fitted.width, fitted.height, frame.width, frame.height, hasImage],
  );
  const sharedBounds = useSharedValue(bounds);
  const position = useSharedValue(getInitialPosition(bounds));
  const { beginGesture, updateGesture, moveTo } = useSimultaneousGestures(
    position,
    sharedBounds,
    getInitialPosition(bounds),
  );

  /**
   * The `bounds` at the time when the user last moved the image. New `bounds` put the image back to
   * its initial position, so `isMoved` is then false.
   */
  const [movedInBounds, setMovedInBounds] = useState<CropBounds>();
  const isMoved = movedInBounds === bounds;
  const updateIsMoved = () =>
    setMovedInBounds(isInitialPosition(position.get(), bounds.minScale) ? undefined : bounds);

  const applyBounds = useEffectEvent(() => {
    sharedBounds.set(bounds);
    moveTo(getInitialPosition(bounds));
  });
  useLayoutEffect(() => applyBounds(), [bounds]);

  const pan = Gesture.Pan()
    .averageTouches(true)
    .onStart(() => beginGesture({ x: 0, y: 0 }))
    .onUpdate(({ translationX, translationY }) =>
      updateGesture({ x: translationX, y: translationY }),
    )
    .onEnd(() => scheduleOnRN(updateIsMoved));
  const pinch = Gesture.Pinch()
    .onStart(() => beginGesture({ zoom: 1 }))
    .onUpdate(({ scale }) => updateGesture({ zoom: scale }))
    .onEnd(() => scheduleOnRN(updateIsMoved));

  const imageStyle = useAnimatedStyle(() => ({
    transform: [
      { translateX: position.get().x },
      { translateY: position.get().y },
      { scale: position.get().scale },
    ],
  }));

  /** Moves or zooms the image, for one step of the mouse wheel or one key press. */
  const moveImage: ImageMover = ({ zoom = 1, x = 0, y = 0 }) => {
    moveTo(getCropPositionAfterGesture(position.get(), zoom, { x, y }, bounds));
    updateIsMoved();
  };

  return {
    gesture: Gesture.Simultaneous(pan, pinch),
    imageStyle,
    getPosition: () => position.get(),
    /** Whether the user has moved or zoomed the image. If not, `restore` has no effect. */
    isMoved,
    restore: () => {
      moveTo(getInitialPosition(bounds));
      setMovedInBounds(undefined);
    },
    moveImage,
  };
}
