import type { ReactNode } from 'react';
import Animated, { cubicBezier, useReducedMotion } from 'react-native-reanimated';

const easeIn = cubicBezier(0.42, 0, 1, 1);
const easeOut = cubicBezier(0, 0, 0.58, 1);

const createScaleStyle = (scale: number) => ({ transform: [{ scale }] });

export const createGrowAnimation = (duration: number, delay = 0) => ({
  animationName: {
    from: { ...createScaleStyle(0), animationTimingFunction: easeOut },
    to: createScaleStyle(1),
  },
  animationDuration: duration,
  animationDelay: delay,
  animationFillMode: 'both' as const,
});

const POP_ANIMATION = createGrowAnimation(700, 800);

const PULSE_ANIMATION = {
  animationName: {
    from: { ...createScaleStyle(1), animationTimingFunction: easeIn },
    '50%': { ...createScaleStyle(1.01), animationTimingFunction: easeOut },
    to: createScaleStyle(1.02),
  },
  animationDuration: 1800,
  animationDelay: 750,
  animationIterationCount: 'infinite' as const,
  animationDirection: 'alternate' as const,
};

interface AnimatedContentProps {
  children: ReactNode;
}

export const PopInView = ({ children }: AnimatedContentProps) => (
  <Animated.View style={useReducedMotion() ? undefined : POP_ANIMATION}>{children}</Animated.View>
);

/** Makes its children repeatedly grow and shrink a little. */
export const PulsingView = ({ children }: AnimatedContentProps) => (
  <Animated.View style={useReducedMotion() ? undefined : PULSE_ANIMATION}>{children}</Animated.View>
);
