import { useEffect, useState } from 'react';
import { AccessibilityInfo, Animated, Easing } from 'react-native';
import type { SwingProps } from './swingProps';

const SOFT = Easing.inOut(Easing.sin);

/** Goes to and fro for ever, without the app's own work. Who wants no motion sees it stand still. */
export function Swing({ x = 0, y = 0, duration, isSoft = false, style, children }: SwingProps) {
  const [position] = useState(() => new Animated.Value(-1));
  useEffect(() => {
    const easing = isSoft ? SOFT : Easing.linear;
    const to = (toValue: number) =>
      Animated.timing(position, { toValue, duration, easing, useNativeDriver: true });
    const swing = Animated.loop(Animated.sequence([to(1), to(-1)]));
    let isGone = false;
    void AccessibilityInfo.isReduceMotionEnabled().then((isStill) => {
      if (!isStill && !isGone) swing.start();
    });
    return () => {
      isGone = true;
      swing.stop();
    };
  }, [position, duration, isSoft]);

  const transform = [
    { translateX: Animated.multiply(position, x) },
    { translateY: Animated.multiply(position, y) },
  ];
  return <Animated.View style={[style, { transform }]}>{children}</Animated.View>;
}
