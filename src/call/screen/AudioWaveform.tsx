import { StyleSheet, View } from 'react-native';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/**
 * `growth` is how long a bar takes to grow, in milliseconds. Shrinking takes the same time again.
 * `height` is the fixed height of the bar if the user has turned animations off.
 */
const WAVEFORM_BARS = [
  { height: 12, growth: 400 },
  { height: 20, growth: 500 },
  { height: 24, growth: 300 },
  { height: 16, growth: 600 },
  { height: 9, growth: 450 },
];

/** Shows five animated bars while the role is listening. */
export function AudioWaveform() {
  const isMotionReduced = useReducedMotion();
  return (
    <View aria-hidden style={styles.row}>
      {WAVEFORM_BARS.map(({ height, growth }) => (
        <Animated.View
          key={growth}
          style={[
            styles.bar,
            { height },
            !isMotionReduced && {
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
