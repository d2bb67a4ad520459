import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { getRestHeights } from './voice/getRestHeights';

interface WaveAnimationProps {
  /** Whether a sound is playing or being recorded. */
  isActive: boolean;
  color?: string;
  className?: string;
  barCount?: number;
  barWidth?: number;
  maxHeight?: number;
  minHeight?: number;
  /**
   * Duration of one movement of the first bar, up or down, in milliseconds. Each following bar is
   * slightly slower than the previous bar.
   */
  duration?: number;
}

interface BarProps {
  at: number;
  isMoving: boolean;
  restHeight: number;
  color: string;
  width: number;
  minBarHeight: number;
  maxBarHeight: number;
  duration: number;
}

const MAX_BARS = 10;
const easeInOut = Easing.inOut(Easing.ease);

function Bar({
  at,
  isMoving,
  restHeight,
  color,
  width,
  minBarHeight,
  maxBarHeight,
  duration,
}: BarProps) {
  const height = useSharedValue(isMoving ? minBarHeight : restHeight);

  useEffect(() => {
    if (!isMoving) {
      height.set(withTiming(restHeight, { duration: 200, easing: Easing.out(Easing.ease) }));
      return;
    }
    const amplitude = (maxBarHeight - minBarHeight) * (0.6 + 0.15 * (at % 3));
    const timing = { duration: duration + at * 100, easing: easeInOut };
    height.set(
      withDelay(
        at * 100,
        withRepeat(
          withSequence(
            withTiming(minBarHeight + amplitude, timing),
            withTiming(minBarHeight + amplitude * 0.2, timing),
          ),
          -1,
        ),
      ),
    );
    return () => cancelAnimation(height);
  }, [at, duration, height, maxBarHeight, isMoving, minBarHeight, restHeight]);

  const heightStyle = useAnimatedStyle(() => ({ height: height.get() }));
  return (
    <Animated.View
      style={[{ width, borderRadius: width / 2, backgroundColor: color }, heightStyle]}
    />
  );
}

/**
 * Bars that move while a sound plays. They do not move if no sound plays or if the user prefers
 * reduced motion.
 */
export function WaveAnimation({
  isActive,
  color = '#3ABDFF',
  className,
  barCount = 3,
  barWidth = 1,
  maxHeight = 12,
  minHeight = 6,
  duration = 300,
}: WaveAnimationProps) {
  const prefersReducedMotion = useReducedMotion();
  const restHeights = getRestHeights(Math.min(barCount, MAX_BARS), minHeight, maxHeight);
  return (
    <View aria-hidden className={className} style={[styles.row, { height: maxHeight }]}>
      {restHeights.map((restHeight, at) => (
        <Bar
          key={at}
          at={at}
          isMoving={isActive && !prefersReducedMotion}
          restHeight={restHeight}
          color={color}
          width={barWidth}
          minBarHeight={minHeight}
          maxBarHeight={maxHeight}
          duration={duration}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4 },
});
