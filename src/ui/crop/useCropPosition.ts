import { useLayoutEffect, useState } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  isInitialPosition,
  moveWithinBounds,
  type CropBounds,
  type CropPosition,
} from './cropPlace';

/** How far the fingers have zoomed and moved since each gesture began. */
interface GestureChange {
  zoom: number;
  x: number;
  y: number;
}

const NO_CHANGE: GestureChange = { zoom: 1, x: 0, y: 0 };

const getStart = ({ minScale }: CropBounds): CropPosition => ({ scale: minScale, x: 0, y: 0 });

/**
 * Position and zoom of the image under the crop frame. Gestures change them on the UI thread, so the
 * image follows the fingers even when the app is busy.
 */
export function useCropPosition(bounds: CropBounds) {
  const sharedBounds = useSharedValue(bounds);
  const position = useSharedValue(getStart(bounds));
  const change = useSharedValue(NO_CHANGE);
  // When one of the two gestures begins, the other one may already run. Both then continue from here.
  const positionAtBegin = useSharedValue(getStart(bounds));
  const changeAtBegin = useSharedValue(NO_CHANGE);

  /** Changes with the values of the bounds, but not with the identity of the object. */
  const layoutKey = JSON.stringify(bounds);
  /** Key of the layout in which the user has moved the image. A new layout resets the image. */
  const [movedLayoutKey, setMovedLayoutKey] = useState<string>();

  const restore = () => {
    position.set(getStart(bounds));
    setMovedLayoutKey(undefined);
  };
  useLayoutEffect(() => {
    const newBounds = JSON.parse(layoutKey) as CropBounds;
    sharedBounds.set(newBounds);
    position.set(getStart(newBounds));
    positionAtBegin.set(getStart(newBounds));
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
    /** Whether the user has moved or zoomed the image, so that `restore` has an effect. */
    isMoved: movedLayoutKey === layoutKey,
    restore,
    /** Moves or zooms by one step, for the mouse wheel and the keyboard. */
    moveImage: (zoom: number, x: number, y: number) => {
      position.set(moveWithinBounds(position.get(), zoom, { x, y }, sharedBounds.get()));
      updateIsMoved();
    },
  };
}
