import { useEffect } from 'react';
import { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { ROLE_PROFILE_CARD } from '../cardGeometry';
import { detailProgress, type CardSnapHeights } from './gestures';

const SPRING = { damping: 22, stiffness: 220, mass: 0.9 };
const INITIAL_HEIGHT: number = ROLE_PROFILE_CARD.collapsedHeight;

interface CardAnimationInput {
  snapHeights: CardSnapHeights;
  /**
   * The height of the card while nothing moves it. Undefined during drags and animations, and until
   * the card is measured.
   */
  restingHeight: number | undefined;
}

interface CardAnimationOptions {
  /** Whether to ignore drags until the animation ends. */
  locksDrags: boolean;
  /** Called when the animation has ended or was interrupted by another drag or animation. */
  onEnd: () => void;
}

/**
 * The current height of the card, and the styles that depend on it. Drags and animations change the
 * height on the UI thread, without re-rendering.
 */
export function useCardAnimation({
  snapHeights: { bar, collapsed },
  restingHeight,
}: CardAnimationInput) {
  const height = useSharedValue(INITIAL_HEIGHT);
  /** Whether the card ignores drags, because an animation must not be interrupted. */
  const isDragLocked = useSharedValue(false);

  // When the content of the card changes, give the card its new height.
  useEffect(() => {
    if (restingHeight === undefined || Math.abs(height.get() - restingHeight) <= 1) return;
    // Setting the height interrupts a running animation, and an interrupted animation does not
    // unlock the drags. So unlock the drags here.
    isDragLocked.set(false);
    height.set(restingHeight);
  }, [restingHeight, height, isDragLocked]);

  const animateTo = (target: number, { locksDrags, onEnd }: CardAnimationOptions) => {
    isDragLocked.set(locksDrags);
    height.set(
      withSpring(target, SPRING, (isFinished) => {
        // If a new animation has interrupted this animation, keep the value that the new animation
        // has set.
        if (isFinished) isDragLocked.set(false);
        scheduleOnRN(onEnd);
      }),
    );
  };

  const heightStyle = useAnimatedStyle(() => ({ height: height.get() }));
  /** Fades out the card's content while the card shrinks to a narrow bar. */
  const cardStyle = useAnimatedStyle(() => ({
    opacity: detailProgress(height.get(), collapsed, bar),
  }));
  /** Fades in the bar's content while the card shrinks to a narrow bar. */
  const barStyle = useAnimatedStyle(() => ({
    opacity: 1 - detailProgress(height.get(), collapsed, bar),
  }));

  return {
    animatedHeight: height,
    isDragLocked,
    animateTo,
    heightStyle,
    cardStyle,
    barStyle,
  };
}
