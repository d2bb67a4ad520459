import { useLayoutEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  isInitialPosition,
  moveWithinBounds,
  type CropBounds,
  type CropPosition,
} from './cropPosition';

/** Zoom and movement since the beginning of the gesture. */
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
 * Position and zoom of the image under the crop frame. Gestures change them on the UI thread, so
 * the image follows the fingers even when the app is busy.
 */
export function useCropPosition(bounds: CropBounds) {
  const sharedBounds = useSharedValue(bounds);
  const position = useSharedValue(getInitialPosition(bounds));
  const change = useSharedValue(NO_CHANGE);
  // The user can pan and pinch at the same time. When the second gesture begins, both gestures
  // continue from the position at that moment.
  const positionAtBegin = useSharedValue(getInitialPosition(bounds));
  const changeAtBegin = useSharedValue(NO_CHANGE);

  /**
   * Changes only if a value in `bounds` changes, not if `bounds` is a new object with the same
   * values.
   */
  const layoutKey = JSON.stringify(bounds);
  /**
   * The layout in which the user has moved the image, or undefined if the image is at its initial
   * position. A new layout resets the image.
   */
  const [movedLayoutKey, setMovedLayoutKey] = useState<string>();

  const restore = () => {
    position.set(getInitialPosition(bounds));
    setMovedLayoutKey(undefined);
  };
  useLayoutEffect(() => {
    const newBounds = JSON.parse(layoutKey) as CropBounds;
    sharedBounds.set(newBounds);
    position.set(getInitialPosition(newBounds));
    positionAtBegin.set(getInitialPosition(newBounds));
  }, [layoutKey, sharedBounds, position, positionAtBegin]);

  const updateIsMoved = () =>
    setMovedLayoutKey(isInitialPosition(position.get(), bounds.minScale) ? undefined : layoutKey);

  const beginGesture = (ownChange: Partial<GestureChange>) => {
    'worklet';
    change.set({ ...change.get(), ...ownChange });
    changeAtBegin.set(change.get());
    positionAtBegin.set(position.get());
  };
  const updateGesture = (ownChange: Partial<GestureChange>) => {
    'worklet';
    const now = { ...change.get(), ...ownChange };
    change.set(now);
    const before = changeAtBegin.get();
    const move = { x: now.x - before.x, y: now.y - before.y };
    position.set(
      moveWithinBounds(positionAtBegin.get(), now.zoom / before.zoom, move, sharedBounds.get()),
    );
  };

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
    isMoved: movedLayoutKey === layoutKey,
    restore,
    /** Moves or zooms the image, for one step of the mouse wheel or one key press. */
    moveImage: (zoom: number, x: number, y: number) => {
      position.set(moveWithinBounds(position.get(), zoom, { x, y }, sharedBounds.get()));
      updateIsMoved();
    },
  };
}
