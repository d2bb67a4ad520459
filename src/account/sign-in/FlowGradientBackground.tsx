import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { SwingingView } from './SwingingView';

const GRADIENT_SWING_DISTANCE = 40;

/**
 * A gradient that moves slowly behind the sign-in screens. Does not use the app's animation
 * library, because the library would delay the first screen of new users.
 */
export function FlowGradientBackground({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const { width, height } = useWindowDimensions();
  const primary = rgbToRgba(colors.primary, 0.6);
  const size = {
    width: 2.6 * width,
    height: height + 2 * GRADIENT_SWING_DISTANCE,
    left: -0.8 * width,
  };

  return (
    <View className="flex-1">
      <View className="absolute inset-0 overflow-hidden bg-background web:fixed">
        <SwingingView x={0.8 * width} duration={8000} style={[styles.flow, size]}>
          <SwingingView
            y={GRADIENT_SWING_DISTANCE}
            duration={5000}
            isEased
            style={StyleSheet.absoluteFill}
          >
            <LinearGradient
              colors={['#FDCC5B66', '#FA9D3B', primary, primary]}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={StyleSheet.absoluteFill}
            />
          </SwingingView>
        </SwingingView>
        <View style={StyleSheet.absoluteFill} className="bg-background/70" />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ flow: { position: 'absolute', top: -GRADIENT_SWING_DISTANCE } });
