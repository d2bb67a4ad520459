import { useMemo, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/** How an element stands at one moment. */
export interface Pose {
  /** Of its centre, in points. */
  x: number;
  y: number;
  opacity: number;
  scale?: number;
  degrees?: number;
}

/** Between two moments the way is straight, which nobody sees at this number. */
const MOMENTS = 24;

const toStyle = ({ x, y, opacity, scale = 1, degrees = 0 }: Pose) => ({
  opacity,
  transform: [{ translateX: x }, { translateY: y }, { rotate: `${degrees}deg` }, { scale }],
});

interface LoopingProps {
  /** Where it stands at each moment of a round, from 0 to 1. */
  poseAt: (time: number) => Pose;
  /** Of one round, in milliseconds. */
  duration: number;
  /** Until the first one. */
  delay: number;
  width: number;
  height: number;
  children?: ReactNode;
}

/**
 * Goes through its poses again and again. They are handed over at once, so that the platform moves
 * it by itself, however busy the app is. With reduced motion it stands somewhere on its way.
 */
export function Looping({ poseAt, duration, delay, width, height, children }: LoopingProps) {
  const isStill = useReducedMotion();
  const motion = useMemo(() => {
    if (isStill) return toStyle(poseAt((delay % duration) / duration));
    const moments = Array.from({ length: MOMENTS + 1 }, (_, at) => at / MOMENTS);
    return {
      animationName: Object.fromEntries(
        moments.map((time) => [`${time * 100}%`, toStyle(poseAt(time))]),
      ),
      animationDuration: duration,
      animationDelay: delay,
      animationTimingFunction: 'linear' as const,
      animationIterationCount: 'infinite' as const,
      animationFillMode: 'backwards' as const,
    };
  }, [isStill, poseAt, duration, delay]);

  return (
    <Animated.View
      renderToHardwareTextureAndroid
      style={[styles.element, { width, height, left: -width / 2, top: -height / 2 }, motion]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  element: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
});
