import { LinearGradient, type LinearGradientProps } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';

/** Colours that run into one another over what can be pressed. By itself Android's gradient takes the touches. */
export const Fade = ({ style, ...gradient }: LinearGradientProps) => (
  <View pointerEvents="none" style={style}>
    <LinearGradient {...gradient} style={StyleSheet.absoluteFill} />
  </View>
);
