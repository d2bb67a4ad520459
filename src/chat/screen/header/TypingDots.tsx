import { View } from 'react-native';
import Animated, { useReducedMotion, type CSSAnimationKeyframes } from 'react-native-reanimated';

const DELAYS = [0, 150, 300];

const BEAT: CSSAnimationKeyframes = {
  '0%': { transform: [{ scale: 1 }] },
  '40%': { transform: [{ scale: 1.75 }] },
  '80%': { transform: [{ scale: 1 }] },
  '100%': { transform: [{ scale: 1 }] },
};

const DOT = { width: 3, height: 3, borderRadius: 1.5 };

/** Three dots that beat one after another: somebody is writing. */
export function TypingDots({ color }: { color: string }) {
  const isStill = useReducedMotion();
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      className="flex-row gap-[3px]"
    >
      {DELAYS.map((delay) => (
        <Animated.View
          key={delay}
          style={[
            DOT,
            { backgroundColor: color },
            !isStill && {
              animationName: BEAT,
              animationDuration: 800,
              animationDelay: delay,
              animationTimingFunction: 'ease-out',
              animationIterationCount: 'infinite',
            },
          ]}
        />
      ))}
    </View>
  );
}
