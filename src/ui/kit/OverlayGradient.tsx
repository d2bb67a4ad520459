import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';

/**
 * A gradient that lets touches through to the views below. On Android, `LinearGradient` alone would
 * block them.
 */
export const OverlayGradient = ({ style, ...gradient }: LinearGradientProps) => (
  <View pointerEvents="none" style={style}>
    <LinearGradient {...gradient} style={StyleSheet.absoluteFill} />
  </View>
);
