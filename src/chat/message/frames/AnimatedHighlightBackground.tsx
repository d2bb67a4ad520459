import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  cancelAnimation,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';

interface AnimatedHighlightBackgroundProps {
  active: boolean;
  backgroundColor: string;
  /** How long the highlight is fully visible, in milliseconds. */
  holdDuration: number;
}

// Run this animation even if the user prefers reduced motion. The highlight only fades in and out,
// and the user needs it to see which message was found.
const IGNORE_REDUCED_MOTION = ReduceMotion.Never;
const FADE_CONFIG = { duration: 100, reduceMotion: IGNORE_REDUCED_MOTION };

/**
 * Highlights a row for a moment when `active` becomes true, for example a search result when its
 * chat opens.
 */
export function AnimatedHighlightBackground({
  active,
  backgroundColor,
  holdDuration,
}: AnimatedHighlightBackgroundProps) {
  const opacity = useSharedValue(0);
  useEffect(() => {
    opacity.set(0);
    if (active) {
      const fadeOut = withDelay(holdDuration, withTiming(0, FADE_CONFIG), IGNORE_REDUCED_MOTION);
      opacity.set(withSequence(IGNORE_REDUCED_MOTION, withTiming(1, FADE_CONFIG), fadeOut));
    }
    return () => cancelAnimation(opacity);
  }, [active, holdDuration, opacity]);
  const style = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View
      pointerEvents="none"
      style={[StyleSheet.absoluteFill, { backgroundColor }, style]}
    />
  );
}
