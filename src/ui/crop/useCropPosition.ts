import { useEffectEvent, useLayoutEffect, useState } from 'react';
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

/** The distance from the start of a pan gesture, in points. */
interface PanMovement {
  x: number;
  y: number;
}

/** The zoom factor of a pinch, relative to the start of the pinch. */
interface PinchMovement {
  zoom: number;
}

/** The user can pan and pinch at the same time. Each of the two gestures reports only its part. */
type FingerMovement = PanMovement & PinchMovement;

const NO_MOVEMENT: FingerMovement = { zoom: 1, x: 0, y: 0 };

/**
 * The state when the last gesture began, or when the image was last moved without a gesture. The
 * image's new position is calculated from this state.
 */
interface GestureStart {
  position: CropPosition;
  /**
   * The movement that the gestures had already reported, for example that of a pan during which a
   * pinch begins. `position` includes this movement, so it is subtracted from later reports.
   */
  fingers: FingerMovement;
}

/**
 * Returns the image's new position after the fingers have moved from `start.fingers` to `fingers`.
 */
function getPositionAfterGesture(
  start: GestureStart,
  fingers: FingerMovement,
  bounds: CropBounds,
): CropPosition {
  'worklet';
  const move = { x: fingers.x - start.fingers.x, y: fingers.y - start.fingers.y };
  return getCropPositionAfterGesture(
    start.position,
    fingers.zoom / start.fingers.zoom,
    move,
    bounds,
  );
}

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
  const bounds: CropBounds = {
    fittedWidth: fitted.width,
    fittedHeight: fitted.height,
    frameWidth: frame.width,
    frameHeight: frame.height,
    minScale: hasImage ? Math.max(frame.width / fitted.width, frame.height / fitted.height) : 1,
  };
  /**
   * All numbers of `bounds`, joined into one string. The string changes only if a number changes.
   */
  const boundsKey = Object.values(bounds).join();
  const initialPosition: CropPosition = { scale: bounds.minScale, x: 0, y: 0 };

  const sharedBounds = useSharedValue(bounds);
  const position = useSharedValue(initialPosition);
  const fingers = useSharedValue(NO_MOVEMENT);
  const start = useSharedValue<GestureStart>({ position: initialPosition, fingers: NO_MOVEMENT });

  /**
   * The `boundsKey` at the time when the user last moved the image. New bounds put the image back to
   * its initial position, so `isMoved` is then false.
   */
  const [movedInBounds, setMovedInBounds] = useState<string>();
  const isMoved = movedInBounds === boundsKey;
  const updateIsMoved = () =>
    setMovedInBounds(isInitialPosition(position.get(), bounds.minScale) ? undefined : boundsKey);

  /**
   * Moves the image without a gesture. If fingers are on the image, for example while the device is
   * rotated, their gesture continues from the new position.
   */
  const moveTo = (newPosition: CropPosition) => {
    position.set(newPosition);
    start.set({ position: newPosition, fingers: fingers.get() });
  };
  const applyBounds = useEffectEvent(() => {
    sharedBounds.set(bounds);
    moveTo(initialPosition);
  });
  useLayoutEffect(() => applyBounds(), [boundsKey]);

  // The gestures call the next two functions on the UI thread.
  const beginGesture = (initialMovement: PanMovement | PinchMovement) => {
    'worklet';
    const newFingers = { ...fingers.get(), ...initialMovement };
    fingers.set(newFingers);
    start.set({ position: position.get(), fingers: newFingers });
  };
  const updateGesture = (movement: PanMovement | PinchMovement) => {
    'worklet';
    const newFingers = { ...fingers.get(), ...movement };
    fingers.set(newFingers);
    position.set(getPositionAfterGesture(start.get(), newFingers, sharedBounds.get()));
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
      moveTo(initialPosition);
      setMovedInBounds(undefined);
    },
    moveImage,
  };
}
