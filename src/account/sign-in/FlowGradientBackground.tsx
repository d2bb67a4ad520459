import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, type ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useReducedMotion,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { rgbToRgba, useTheme } from '@/ui/theme';

const RISE = 40;

/** Goes from -1 to 1 and back, for ever. */
function useSwing(duration: number, easing: (t: number) => number) {
  const position = useSharedValue(-1);
  const isStill = useReducedMotion();
  useEffect(() => {
    if (!isStill) position.value = withRepeat(withTiming(1, { duration, easing }), -1, true);
  }, [position, isStill, duration, easing]);
  return position;
}

const RISING = Easing.inOut(Easing.sin);

/** Colours that drift slowly behind the screens of somebody who is not signed in. */
export function FlowGradientBackground({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const { width, height } = useWindowDimensions();
  const drift = useSwing(8000, Easing.linear);
  const rise = useSwing(5000, RISING);
  const primary = rgbToRgba(colors.primary, 0.6);

  const motion = useAnimatedStyle(() => ({
    transform: [{ translateX: drift.value * 0.8 * width }, { translateY: rise.value * RISE }],
  }));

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
