import { LinearGradient } from 'expo-linear-gradient';
import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { rgbToRgba, useTheme } from '@/ui/theme';
import { Swing } from './Swing';

const RISE = 40;

/**
 * Colours that drift slowly behind the screens of somebody who is not signed in. What moves other
 * screens would make a new user wait for the first one.
 */
export function FlowGradientBackground({ children }: { children: ReactNode }) {
  const { colors } = useTheme();
  const { width, height } = useWindowDimensions();
  const primary = rgbToRgba(colors.primary, 0.6);
  const size = { width: 2.6 * width, height: height + 2 * RISE, left: -0.8 * width };

  return (
    <View className="flex-1">
      <View className="absolute inset-0 overflow-hidden bg-background web:fixed">
        <Swing x={0.8 * width} duration={8000} style={[styles.flow, size]}>
          <Swing y={RISE} duration={5000} isSoft style={StyleSheet.absoluteFill}>
            <LinearGradient
              colors={['#FDCC5B66', '#FA9D3B', primary, primary]}
              start={{ x: 0, y: 0 }}
              end={{ x: 1, y: 1 }}
              style={StyleSheet.absoluteFill}
            />
          </Swing>
        </Swing>
        <View style={StyleSheet.absoluteFill} className="bg-background/70" />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ flow: { position: 'absolute', top: -RISE } });
