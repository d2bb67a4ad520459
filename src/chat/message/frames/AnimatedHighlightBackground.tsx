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

// Run this animation even if the user prefers reduced motion: nothing moves, and the user sees
// which message was found.
const reduceMotion = ReduceMotion.Never;
const FADE_CONFIG = { duration: 100, reduceMotion };

/** Highlights a row for a moment, for example a search result when its chat opens. */
export function AnimatedHighlightBackground({
  active,
  backgroundColor,
  holdDuration,
}: AnimatedHighlightBackgroundProps) {
  const opacity = useSharedValue(0);
  useEffect(() => {
    opacity.set(0);
    if (active) {
      const fadeOut = withDelay(holdDuration, withTiming(0, FADE_CONFIG), reduceMotion);
      opacity.set(withSequence(reduceMotion, withTiming(1, FADE_CONFIG), fadeOut));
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
