import { Gesture, type PanGesture } from 'react-native-gesture-handler';
import { cancelAnimation, useSharedValue, type SharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import {
  clamp,
  findSnapPoint,
  getDragRange,
  type CardSnapPoint,
  type CardSnapHeights,
  type DragRange,
} from './gestures';

interface CardDragInput {
  /** The height of the card, which follows the finger. */
  height: SharedValue<number>;
  /** Drags are ignored while this value is true, for example during some animations. */
  isLocked: SharedValue<boolean>;
  snapHeights: CardSnapHeights;
  /** Called when the user begins to move the card. */
  onStart: () => void;
  /**
   * Called when the user releases the card. The caller must move the card to this snap point. Not
   * called if an animation has locked the card during the drag, because the animation then moves the
   * card.
   */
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
  const currentDrag = useSharedValue<(DragRange & { startHeight: number }) | null>(null);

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
      if (!drag || isLocked.get()) return;
      height.set(clamp(drag.startHeight - translationY, drag.minHeight, drag.maxHeight));
    })
    .onEnd(({ velocityY }, isDone) => {
      const drag = currentDrag.get();
      currentDrag.set(null);
      if (!drag || isLocked.get()) return;
      // If the system cancels the drag, ignore the speed, but still move the card to one of its
      // resting heights.
      const velocity = isDone ? velocityY : 0;
      scheduleOnRN(onRelease, findSnapPoint(height.get(), velocity, drag, snapHeights));
    });
}
