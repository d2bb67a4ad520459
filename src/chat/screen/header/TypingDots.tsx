import { memo } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useReducedMotion, type CSSAnimationKeyframes } from 'react-native-reanimated';

const DOTS = [
  { delay: 0, marginLeft: 4 },
  { delay: 150, marginLeft: 3 },
  { delay: 300, marginLeft: 3 },
];

const PULSE_ANIMATION: CSSAnimationKeyframes = {
  '0%': { transform: [{ scale: 1 }] },
  '40%': { transform: [{ scale: 1.75 }] },
  '80%': { transform: [{ scale: 1 }] },
  '100%': { transform: [{ scale: 1 }] },
};

interface TypingDotsProps {
  isTyping: boolean;
  color: string;
}

/**
 * Three pulsing dots, visible while the role is writing. Their width is animated, so that the title
 * beside them moves smoothly.
 */
export const TypingDots = memo(function TypingDots({ isTyping, color }: TypingDotsProps) {
  const isMotionReduced = useReducedMotion();
  return (
    <Animated.View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[
        styles.row,
        isTyping ? styles.shown : styles.hidden,
        !isMotionReduced && {
          transitionProperty: ['width', 'opacity'],
          transitionDuration: isTyping ? 180 : 120,
        },
      ]}
    >
      {DOTS.map(({ delay, marginLeft }) => (
        <Animated.View
          key={delay}
          style={[
            styles.dot,
            { backgroundColor: color, marginLeft },
            isTyping &&
              !isMotionReduced && {
                animationName: PULSE_ANIMATION,
                animationDuration: 800,
                animationDelay: delay,
                animationTimingFunction: 'ease-out',
                animationIterationCount: 'infinite',
              },
          ]}
        />
      ))}
    </Animated.View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  shown: { width: 19, opacity: 1 },
  hidden: { width: 0, opacity: 0 },
  dot: { width: 3, height: 3, borderRadius: 1.5 },
});
