import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useState, type ReactNode } from 'react';
import {
  AccessibilityInfo,
  Animated,
  Easing,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { isWeb } from '@/platform/device';
import { rgbToRgba, useTheme } from '@/ui/theme';

const RISE = 40;

/** Goes from -1 to 1 and back, for ever. */
function useSwing(duration: number, easing: (t: number) => number) {
  const [position] = useState(() => new Animated.Value(-1));
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(position, { toValue, duration, easing, useNativeDriver: !isWeb });
    const swing = Animated.loop(Animated.sequence([to(1), to(-1)]));
    let isGone = false;
    void AccessibilityInfo.isReduceMotionEnabled().then((isStill) => {
      if (!isStill && !isGone) swing.start();
    });
    return () => {
      isGone = true;
      swing.stop();
    };
  }, [position, duration, easing]);
  return position;
}

const RISING = Easing.inOut(Easing.sin);

/**
 * Colours that drift slowly behind the screens of somebody who is not signed in. What moves other
 * screens would make a new user wait for the first one.
 */
export function FlowGradientBackground({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const { width, height } = useWindowDimensions();
  const drift = useSwing(8000, Easing.linear);
  const rise = useSwing(5000, RISING);
  const primary = rgbToRgba(colors.primary, 0.6);

  const motion = {
    transform: [
      { translateX: Animated.multiply(drift, 0.8 * width) },
      { translateY: Animated.multiply(rise, RISE) },
    ],
  };

  return (
    <View className="flex-1">
      <View className="absolute inset-0 overflow-hidden bg-background web:fixed">
        <Animated.View
          style={[
            styles.flow,
            { width: 2.6 * width, height: height + 2 * RISE, left: -0.8 * width },
            motion,
          ]}
        >
          <LinearGradient
            colors={['#FDCC5B66', '#FA9D3B', primary, primary]}
            start={{ x: 0, y: 0 }}
            end={{ x: 1, y: 1 }}
            style={StyleSheet.absoluteFill}
          />
        </Animated.View>
        <View style={StyleSheet.absoluteFill} className="bg-background/70" />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ flow: { position: 'absolute', top: -RISE } });
