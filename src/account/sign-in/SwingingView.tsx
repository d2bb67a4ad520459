import { useEffect, useState } from 'react';
import { AccessibilityInfo, Animated, Easing } from 'react-native';
import type { SwingingViewProps } from './swingProps';

const SINE_EASING = Easing.inOut(Easing.sin);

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
  const [position] = useState(() => new Animated.Value(-1));
  useEffect(() => {
    const easing = isEased ? SINE_EASING : Easing.linear;
    const to = (toValue: number) =>
      Animated.timing(position, { toValue, duration, easing, useNativeDriver: true });
    const swing = Animated.loop(Animated.sequence([to(1), to(-1)]));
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
