import { useSharedValue, type SharedValue } from 'react-native-reanimated';
import { getCropPositionAfterGesture, type CropBounds, type CropPosition } from './cropPosition';

/** How far the fingers have zoomed and moved since they touched the screen. */
interface FingerMovement {
  zoom: number;
  x: number;
  y: number;
}

const NO_MOVEMENT: FingerMovement = { zoom: 1, x: 0, y: 0 };

/**
 * The image and the fingers when a gesture began. The image then moves by the difference from these
 * values.
 */
interface GestureStart {
  position: CropPosition;
  fingers: FingerMovement;
}

/** Returns the position after a gesture that began at `start` and has reached `fingers`. */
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

/**
 * Lets the user pan and pinch at the same time. Pan reports only the movement, and pinch only the
 * zoom. When one of them begins, both continue from the image's current position.
 */
export function useSimultaneousGestures(
  position: SharedValue<CropPosition>,
  bounds: SharedValue<CropBounds>,
  initialPosition: CropPosition,
) {
  const fingers = useSharedValue(NO_MOVEMENT);
  const start = useSharedValue<GestureStart>({ position: initialPosition, fingers: NO_MOVEMENT });

  return {
    beginGesture: (ownMovement: Partial<FingerMovement>) => {
      'worklet';
      const newFingers = { ...fingers.get(), ...ownMovement };
      fingers.set(newFingers);
      start.set({ position: position.get(), fingers: newFingers });
    },
    updateGesture: (ownMovement: Partial<FingerMovement>) => {
      'worklet';
      const newFingers = { ...fingers.get(), ...ownMovement };
      fingers.set(newFingers);
      position.set(getPositionAfterGesture(start.get(), newFingers, bounds.get()));
    },
    /**
     * Moves the image without a gesture. If fingers are on the image, for example while the device
     * is rotated, their gesture continues from the new position.
     */
    moveTo: (newPosition: CropPosition) => {
      position.set(newPosition);
      start.set({ position: newPosition, fingers: fingers.get() });
    },
  };
}
