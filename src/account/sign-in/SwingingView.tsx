import { useEffect, useState } from 'react';
import { AccessibilityInfo, Animated } from 'react-native';
import type { SwingingViewProps } from './swingProps';

/*
 * These functions describe one full swing. `time` increases from 0 to 1, and the position goes from
 * the middle (0) to one side (1), to the other side (-1), and back to the middle.
 */
const getSmoothSwingPosition = (time: number): number => Math.sin(2 * Math.PI * time);
const getLinearSwingPosition = (time: number): number =>
  (Math.asin(getSmoothSwingPosition(time)) * 2) / Math.PI;

/**
 * Moves its children back and forth in an endless native animation. Does not move them if the user
 * prefers reduced motion.
 */
export function SwingingView({
  x = 0,
  y = 0,
  duration,
  isEased = false,
  style,
  children,
}: SwingingViewProps) {
  const [position] = useState(() => new Animated.Value(0));
  useEffect(() => {
    // React Native can only repeat a single animation natively, not a sequence. So the whole swing is
    // one animation, and its easing function moves the view back and forth.
    const swing = Animated.loop(
      Animated.timing(position, {
        toValue: 1,
        duration: 2 * duration,
        easing: isEased ? getSmoothSwingPosition : getLinearSwingPosition,
        useNativeDriver: true,
      }),
    );
    let isUnmounted = false;
    void AccessibilityInfo.isReduceMotionEnabled().then((isMotionReduced) => {
      if (!isMotionReduced && !isUnmounted) swing.start();
    });
    return () => {
      isUnmounted = true;
      swing.stop();
    };
  }, [position, duration, isEased]);

  const transform = [
    { translateX: Animated.multiply(position, x) },
    { translateY: Animated.multiply(position, y) },
  ];
  return <Animated.View style={[style, { transform }]}>{children}</Animated.View>;
}
