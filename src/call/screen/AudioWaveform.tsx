import { StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/** How each bar stands while nothing moves, and how long it takes to grow. */
const BARS = [
  { height: 12, growth: 400 },
  { height: 20, growth: 500 },
  { height: 24, growth: 300 },
  { height: 16, growth: 600 },
  { height: 9, growth: 450 },
];

/** Five bars that rise and fall while the role listens. */
export function AudioWaveform() {
  const isStill = useReducedMotion();
  return (
    <View aria-hidden style={styles.row}>
      {BARS.map(({ height, growth }) => (
        <Animated.View
          key={growth}
          style={[
            styles.bar,
            { height },
            !isStill && {
              animationName: { from: { height: 6 }, to: { height: 24 } },
              animationDuration: growth,
              animationDirection: 'alternate',
              animationIterationCount: 'infinite',
              animationTimingFunction: 'ease-in-out',
            },
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4, height: 24 },
  bar: { width: 3, borderRadius: 2, backgroundColor: 'rgba(255, 255, 255, 0.7)' },
});
