import { useSharedValue, type SharedValue } from 'react-native-reanimated';
import { getCropPositionAfterGesture, type CropBounds, type CropPosition } from './cropPosition';

/**
 * The movement of the fingers since they touched the screen. `zoom` is a factor, and `x` and `y`
 * are in points.
 */
interface FingerMovement {
  zoom: number;
  x: number;
  y: number;
}

const NO_MOVEMENT: FingerMovement = { zoom: 1, x: 0, y: 0 };

/**
 * The position of the image and the movement of the fingers when a gesture began. The image then
 * moves as far as the fingers have moved since.
 */
interface GestureStart {
  position: CropPosition;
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
