import type { ReactNode } from 'react';
import Animated, { cubicBezier, useReducedMotion } from 'react-native-reanimated';

const easeIn = cubicBezier(0.42, 0, 1, 1);
const easeOut = cubicBezier(0, 0, 0.58, 1);

const scaled = (scale: number) => ({ transform: [{ scale }] });

/** Returns an animation that scales an element from nothing to its full size. */
export const grow = (duration: number, delay = 0) => ({
  animationName: { from: { ...scaled(0), animationTimingFunction: easeOut }, to: scaled(1) },
  animationDuration: duration,
  animationDelay: delay,
  animationFillMode: 'both' as const,
});

const POP = grow(700, 800);

const BREATH = {
  animationName: {
    from: { ...scaled(1), animationTimingFunction: easeIn },
    '50%': { ...scaled(1.01), animationTimingFunction: easeOut },
    to: scaled(1.02),
  },
  animationDuration: 1800,
  animationDelay: 750,
  animationIterationCount: 'infinite' as const,
  animationDirection: 'alternate' as const,
};

interface MovingProps {
  children: ReactNode;
}

/** Lets its content pop up after a short delay. */
export const PopIn = ({ children }: MovingProps) => (
  <Animated.View style={useReducedMotion() ? undefined : POP}>{children}</Animated.View>
);

/** Makes its content slightly larger and smaller, again and again. */
export const Breathing = ({ children }: MovingProps) => (
  <Animated.View style={useReducedMotion() ? undefined : BREATH}>{children}</Animated.View>
);
