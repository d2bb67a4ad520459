import { Gesture, type PanGesture } from 'react-native-gesture-handler';
import { useSharedValue, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  clamp,
  findSnapPoint,
  getDragRange,
  type CardSnapPoint,
  type CardSnapHeights,
} from './gestures';

interface DragRange {
  startHeight: number;
  floor: number;
  ceil: number;
}

interface CardDragInput {
  /** The height of the card, which follows the finger. */
  height: SharedValue<number>;
  /** Drags are ignored while this value is true, for example during some animations. */
  isLocked: SharedValue<boolean>;
  snapHeights: CardSnapHeights;
  onStart: () => void;
  /** Called when the user releases the card. The caller must move the card to this snap point. */
  onRelease: (snapPoint: CardSnapPoint) => void;
}

/**
 * Returns the gesture that drags the card up and down. The gesture is handled on the UI thread, but
 * `onStart` and `onRelease` are called on the JavaScript thread.
 */
export function useCardDrag({
  height,
  isLocked,
  snapHeights,
  onStart,
  onRelease,
}: CardDragInput): PanGesture {
  /**
   * The min and max height of the card during the current drag. Null if the user is not dragging
   * the card.
   */
  const range = useSharedValue<DragRange | null>(null);

  return Gesture.Pan()
    .activeOffsetY([-12, 12])
    .failOffsetX([-24, 24])
    .onStart(() => {
      if (isLocked.get()) return;
      const startHeight = height.get();
      range.set({ startHeight, ...getDragRange(startHeight, snapHeights) });
      scheduleOnRN(onStart);
    })
    .onUpdate(({ translationY }) => {
      const drag = range.get();
      if (!drag || isLocked.get()) return;
      height.set(clamp(drag.startHeight - translationY, drag.floor, drag.ceil));
    })
    .onEnd(({ velocityY }, isDone) => {
      const drag = range.get();
      range.set(null);
      if (!drag || isLocked.get()) return;
      // If the system cancels the drag, ignore the speed, but still move the card to one of its
      // resting heights.
      const velocity = isDone ? velocityY : 0;
      scheduleOnRN(onRelease, findSnapPoint(height.get(), velocity, drag, snapHeights));
    });
}
