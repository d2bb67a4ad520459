import { useEffect, useRef } from 'react';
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
  /**
   * Called when the card has reached its new height. Not called if a drag or another animation has
   * interrupted this animation, because the card is then still moving.
   */
  onRest: () => void;
}

/**
 * The current height of the card, and the styles that depend on it. Drags and animations change the
 * height on the UI thread, without re-rendering.
 */
export function useProfileCardHeightAnimation({
  snapHeights: { bar, collapsed },
  restingHeight,
}: CardAnimationInput) {
  const height = useSharedValue(INITIAL_HEIGHT);
  /** Whether the card ignores drags, because an animation must not be interrupted. */
  const isDragLocked = useSharedValue(false);
  const newestAnimationId = useRef(0);

  // While no drag or animation moves the card, its height follows its content. Setting the height
  // cancels an animation that is still running, for example when new content collapses the card.
  // A cancelled animation does not unlock the drags that `animateTo` has locked, so unlock them
  // here.
  useEffect(() => {
    if (restingHeight === undefined) return;
    isDragLocked.set(false);
    height.set(restingHeight);
  }, [restingHeight, height, isDragLocked]);

  const animateTo = (target: number, { locksDrags, onRest }: CardAnimationOptions) => {
    newestAnimationId.current += 1;
    const id = newestAnimationId.current;
    const reportRest = () => {
      // Another animation may have started while this call was on its way from the UI thread.
      if (id === newestAnimationId.current) onRest();
    };
    isDragLocked.set(locksDrags);
    height.set(
      withSpring(target, SPRING, (isFinished) => {
        if (!isFinished) return;
        isDragLocked.set(false);
        scheduleOnRN(reportRest);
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
