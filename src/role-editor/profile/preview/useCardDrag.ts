import { Gesture, type PanGesture } from 'react-native-gesture-handler';
import { cancelAnimation, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  clamp,
  findSnapPoint,
  getDragRange,
  type CardSnapPoint,
  type CardSnapHeights,
  type DragRange,
} from './gestures';

export interface CardDrag extends DragRange {
  startHeight: number;
}

interface CardDragInput {
  /** The height of the card, which follows the finger. */
  height: SharedValue<number>;
  /** The drag that is moving the card. To ignore the rest of a drag, set this value to null. */
  currentDrag: SharedValue<CardDrag | null>;
  /** While this value is true, no drag can begin. */
  isLocked: SharedValue<boolean>;
  snapHeights: CardSnapHeights;
  /**
   * Called when the user begins to move the card. `onRelease` follows, unless the caller sets
   * `currentDrag` to null.
   */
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
  currentDrag,
  isLocked,
  snapHeights,
  onStart,
  onRelease,
}: CardDragInput): PanGesture {
  return Gesture.Pan()
    .activeOffsetY([-12, 12])
    .failOffsetX([-24, 24])
    .onStart(() => {
      if (isLocked.get()) return;
      // From now on, only the finger moves the card.
      cancelAnimation(height);
      const startHeight = height.get();
      currentDrag.set({ startHeight, ...getDragRange(startHeight, snapHeights) });
      scheduleOnRN(onStart);
    })
    .onUpdate(({ translationY }) => {
      const drag = currentDrag.get();
      if (!drag) return;
      height.set(clamp(drag.startHeight - translationY, drag.minHeight, drag.maxHeight));
    })
    .onEnd(({ velocityY }, isDone) => {
      const drag = currentDrag.get();
      if (!drag) return;
      currentDrag.set(null);
      // If the system cancels the drag, ignore the speed, but still move the card to one of its
      // resting heights.
      const velocity = isDone ? velocityY : 0;
      scheduleOnRN(onRelease, findSnapPoint(height.get(), velocity, drag, snapHeights));
    });
}
