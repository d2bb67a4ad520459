import { useMemo, type ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/** The position and the look of an animated element at one moment. */
export interface ElementPose {
  /** The position of the element's centre, in points. */
  x: number;
  y: number;
  opacity: number;
  scale?: number;
  degrees?: number;
}

/**
 * The number of keyframes in one loop. The path between two keyframes is a straight line, and this
 * number is high enough to make the whole path look curved.
 */
const KEYFRAME_COUNT = 24;

const toPoseStyle = ({ x, y, opacity, scale = 1, degrees = 0 }: ElementPose) => ({
  opacity,
  transform: [{ translateX: x }, { translateY: y }, { rotate: `${degrees}deg` }, { scale }],
});

interface LoopingAnimationProps {
  /**
   * Returns the position and look of the element at a moment of the loop. `time` runs from 0 to 1.
   */
  poseAt: (time: number) => ElementPose;
  /** The duration of one loop, in milliseconds. */
  duration: number;
  /** The delay before the first loop, in milliseconds. */
  delay: number;
  width: number;
  height: number;
  children?: ReactNode;
}

/**
 * Repeats an animation forever, unless the user has turned on reduced motion. Passes all keyframes
 * to the platform in advance, so that the animation stays smooth while the app is busy.
 */
export function LoopingAnimation({
  poseAt,
  duration,
  delay,
  width,
  height,
  children,
}: LoopingAnimationProps) {
  const isMotionReduced = useReducedMotion();
  const animatedStyle = useMemo(() => {
    if (isMotionReduced) return toPoseStyle(poseAt((delay % duration) / duration));
    const times = Array.from({ length: KEYFRAME_COUNT + 1 }, (_, index) => index / KEYFRAME_COUNT);
    return {
      animationName: Object.fromEntries(
        times.map((time) => [`${time * 100}%`, toPoseStyle(poseAt(time))]),
      ),
      animationDuration: duration,
      animationDelay: delay,
      animationTimingFunction: 'linear' as const,
      animationIterationCount: 'infinite' as const,
      animationFillMode: 'backwards' as const,
    };
  }, [isMotionReduced, poseAt, duration, delay]);

  return (
    <Animated.View
      renderToHardwareTextureAndroid
      style={[styles.element, { width, height, left: -width / 2, top: -height / 2 }, animatedStyle]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  element: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
});
