import { useLayoutEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  isInitialPosition,
  moveWithinBounds,
  type CropBounds,
  type CropPosition,
} from './cropPosition';

/** Zoom and movement since the fingers have touched the screen. */
interface GestureChange {
  zoom: number;
  x: number;
  y: number;
}

const NO_CHANGE: GestureChange = { zoom: 1, x: 0, y: 0 };

const getInitialPosition = ({ minScale }: CropBounds): CropPosition => ({
  scale: minScale,
  x: 0,
  y: 0,
});

/**
 * The image's position when the last gesture began, and how far the fingers had moved and zoomed
 * the image until then.
 */
interface GestureStart {
  position: CropPosition;
  change: GestureChange;
}

/** Returns the position after a gesture that began at `start` and has reached `change`. */
function continueGesture(
  start: GestureStart,
  change: GestureChange,
  bounds: CropBounds,
): CropPosition {
  'worklet';
  const move = { x: change.x - start.change.x, y: change.y - start.change.y };
  return moveWithinBounds(start.position, change.zoom / start.change.zoom, move, bounds);
}

/**
 * Lets the user pan and pinch at the same time. Pan reports only the movement, and pinch only the
 * zoom. When one of them begins, both continue from the image's current position.
 */
function useSimultaneousGestures(
  position: SharedValue<CropPosition>,
  bounds: SharedValue<CropBounds>,
  initialPosition: CropPosition,
) {
  const change = useSharedValue(NO_CHANGE);
  const start = useSharedValue<GestureStart>({ position: initialPosition, change: NO_CHANGE });

  return {
    beginGesture: (ownChange: Partial<GestureChange>) => {
      'worklet';
      const newChange = { ...change.get(), ...ownChange };
      change.set(newChange);
      start.set({ position: position.get(), change: newChange });
    },
    updateGesture: (ownChange: Partial<GestureChange>) => {
      'worklet';
      const newChange = { ...change.get(), ...ownChange };
      change.set(newChange);
      position.set(continueGesture(start.get(), newChange, bounds.get()));
    },
    /** Lets the current gesture continue from the given position. */
    restartFrom: (newPosition: CropPosition) =>
      start.set({ position: newPosition, change: start.get().change }),
  };
}

/**
 * Position and zoom of the image under the crop frame. Gestures change them on the UI thread, so
 * the image follows the fingers even when the app is busy. New bounds reset the image, so memoize
 * `bounds`.
 */
export function useCropPosition(bounds: CropBounds) {
  const sharedBounds = useSharedValue(bounds);
  const position = useSharedValue(getInitialPosition(bounds));
  const { beginGesture, updateGesture, restartFrom } = useSimultaneousGestures(
    position,
    sharedBounds,
    getInitialPosition(bounds),
  );
  /**
   * The bounds at the time when the user moved the image. Undefined if the image is in its initial
   * position. New bounds reset the image, so `isMoved` compares them with the current bounds.
   */
  const [movedInBounds, setMovedInBounds] = useState<CropBounds>();
  const isMoved = movedInBounds === bounds;
  const updateIsMoved = () =>
    setMovedInBounds(isInitialPosition(position.get(), bounds.minScale) ? undefined : bounds);

  useLayoutEffect(() => {
    sharedBounds.set(bounds);
    position.set(getInitialPosition(bounds));
    // Fingers may still be on the image, for example while the device is rotated. Let their gesture
    // continue from the new position.
    restartFrom(getInitialPosition(bounds));
    // eslint-disable-next-line react-hooks/exhaustive-deps -- The shared values never change.
  }, [bounds]);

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

  return {
    gesture: Gesture.Simultaneous(pan, pinch),
    imageStyle,
    getPosition: () => position.get(),
    /** Whether the user has moved or zoomed the image. If not, `restore` has no effect. */
    isMoved,
    /** Moves the image back to its initial position. */
    restore: () => {
      position.set(getInitialPosition(bounds));
      setMovedInBounds(undefined);
    },
    /** Moves or zooms the image, for one step of the mouse wheel or one key press. */
    moveImage: (zoom: number, x: number, y: number) => {
      position.set(moveWithinBounds(position.get(), zoom, { x, y }, sharedBounds.get()));
      updateIsMoved();
    },
  };
}
